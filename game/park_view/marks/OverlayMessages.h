#pragma once

#include "core/MessageBus.h"
#include "park_view/marks/GroundShapes.h"
#include "park_view/marks/PreviewMessages.h"

// What a gesture asks to have drawn while it lasts. The marks of planned actions are in PreviewMessages.h.
namespace park_view {

// The disc that shows how far the dragged footballer can run.
struct ShowRangeMessage : core::MessageBase {
    glm::vec3 Position{0};
    float Radius = 0;
    geometry::Rectangle2D Within; // He cannot leave it.
};

struct HideRangeMessage : core::MessageBase { };

// The round sign above the pointer that tells what the drag will do with the ball.
struct ShowActionSignMessage : core::MessageBase {
    std::string Icon; // An empty name hides the sign.
};

}
