#pragma once

#include "engine/base/Event.h"

#include <glm/vec2.hpp>

namespace engine {

// The surface the game is drawn on, in pixels; kept by the window, or by tests and pictures without one.
struct Screen {
    glm::vec2 Size{1280, 720};
    float DotsPerInch = 96; // never 0

    static Screen& Current();
    static Event<>& Resized();
};

}
