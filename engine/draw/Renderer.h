#pragma once

#include "engine/draw/Texture.h"

#include <memory>
#include <optional>

namespace engine {

// Draws what the cameras see. Made by whoever has an OpenGL context; scenes never know of it.
class Renderer {
public:
    struct Figures { // of the last frame
        int DrawCalls = 0;
        int Triangles = 0;
    };

    static constexpr int kOverlayOrder = 10000; // of a camera that draws over all those of the game

    Renderer();
    ~Renderer();

    static Renderer* Find(); // null when nothing is drawn

    // All cameras in their order, those with a target first; then the screen goes to the window. False: the
    // screen would look as it did the last time, so it was not drawn.
    bool Draw();
    void Forget(); // The next Draw draws everything, because the window may have lost its picture.
    // What was drawn on the screen last.
    Ref<Texture> Picture() const;
    const Figures& LastFrame() const { return _figures; }
    // Without it nothing is seen: to measure what the rest of a frame costs.
    void SetRasterising(bool isOn);
    // While the game's last camera covers the screen with something opaque, the ones before it are left out.
    void SetCovered(bool isCovered) { _isCovered = isCovered; }
    // The world and what is painted up to this order may be drawn less often, while nothing moves in front of
    // them and the player does nothing.
    void SetBackdrop(std::optional<int> order);
    bool MovesBackdropAlone() const;
    bool IsSoftware() const; // Without a graphics card the processor draws.
    // The window leaves out pictures that come sooner after the last one.
    void SetPause(double seconds) { _pause = seconds; }
    double Pause() const { return _pause; }

private:
    struct Parts;

    std::unique_ptr<Parts> _parts;
    Figures _figures;
    bool _isCovered = false;
    double _pause = 0;
};

}
