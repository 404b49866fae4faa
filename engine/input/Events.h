#pragma once

#include "engine/input/Input.h"

#include <cstdint>
#include <memory>
#include <vector>

union SDL_Event;

namespace engine {

// Turns what SDL reports into Input and WindowNotices.
class Events {
public:
    Events();
    ~Events();

    // All that has come since the last frame. A touch that began and moved or ended between two frames does
    // the rest in the next one, so that everybody sees where it began.
    void Pump(float pixelsPerUnit);

    // Whether something has happened to the window in this frame: it may have lost its picture.
    bool HasTouchedWindow() const { return _hasTouchedWindow; }

    // False: the event has to wait for the next frame.
    bool Take(const SDL_Event& event, float pixelsPerUnit);

private:
    struct Finger {
        int64_t Id = 0; // as SDL knows it
        int Touch = 0;
    };

    bool TakeMotion(const glm::vec2& position);
    bool TakeButton(const SDL_Event& event, float pixelsPerUnit);
    bool TakeFinger(const SDL_Event& event);
    void TakeKey(const SDL_Event& event);
    void TakeQuit();
    void TakeWindow(const SDL_Event& event);
    void LetGo();

    bool _hasTouchedWindow = false;
    std::vector<Finger> _fingers;
    std::unique_ptr<SDL_Event> _waiting;
};

}
