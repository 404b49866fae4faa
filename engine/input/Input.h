#pragma once

#include "engine/base/Enum.h"
#include "engine/base/Event.h"

#include <glm/vec2.hpp>

#include <array>
#include <cstdint>
#include <string>
#include <vector>

namespace engine {

NAMED_ENUM(TouchPhase, Began, Moved, Stationary, Ended, Canceled)

// A finger, or the left mouse button, which is touch 0. Pixels from the top left.
struct Touch {
    int Id = 0;
    glm::vec2 Position{0}, Delta{0};
    TouchPhase Phase = TouchPhase::Began;
    int TapCount = 1;
};

NAMED_ENUM(Key, None, Back, Return, Tab, Space, Backspace, Delete, Left, Right, Up, Down, Home, End, PageUp,
    PageDown, F1, F2, F3, F4, F5, F6, F7, F8, F9, F10, F11, F12, A, B, C, D, E, F, G, H, I, J, K, L, M, N, O,
    P, Q, R, S, T, U, V, W, X, Y, Z, Number0, Number1, Number2, Number3, Number4, Number5, Number6, Number7,
    Number8, Number9)

struct KeyPress {
    engine::Key Key = engine::Key::None; // Escape is Back
    bool Shift = false, Control = false, Repeated = false;
};

// What the player does, as it stands in this frame. The window fills it before the fixed steps; tests fill it
// by hand.
class Input {
public:
    static Input& Current();

    std::vector<Touch> Touches;
    glm::vec2 Pointer{0}; // of the mouse, or the last touch
    glm::vec2 Wheel{0}; // turned in this frame
    std::array<bool, 3> Held{}, WentDown{}, WentUp{}; // left, right, middle
    std::vector<KeyPress> Keys; // pressed in this frame, in order
    std::string Typed; // text entered in this frame
    bool IsByFinger = false; // what moved the pointer last: nothing hovers then

    bool WentDownKey(Key key) const;

    // Forgets what belongs to one frame; ended touches go, others become stationary.
    void NextFrame();
};

// What the window tells, apart from input.
struct WindowNotices {
    Event<> QuitAsked;
    Event<bool> Minimised; // false: shown again
    Event<bool> Focused;

    static WindowNotices& Current();
};

// Text of other programs and for them; a plain text without a window.
std::string GetClipboard();
void SetClipboard(const std::string& text);

}
