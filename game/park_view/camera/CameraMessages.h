#pragma once

#include "core/MessageBus.h"
#include "engine/base/Enum.h"
#include "engine/base/Handle.h"
#include "world/Rectangle2D.h"

#include <glm/vec3.hpp>

#include <functional>
#include <optional>

namespace engine {
class Object;
}

namespace park_view {

// IN and OUT go one step, FIXED goes to a value, and REVERT takes the last FIXED back.
NAMED_ENUM(ZoomType, IN, OUT, FIXED, REVERT)

// It is dropped while an earlier zoom is still on its way, unless it takes that back.
struct ZoomCameraMessage : core::MessageBase {
    ZoomType Type{};
    float NewZoomValue = 0; // from 0, the whole pitch, to 1.8
    bool UseTween = false;
};

struct BlockCameraZoomMessage : core::MessageBase {
    bool Block = false;
};

// Takes the camera back to where it stood at first, which is the home side's view.
struct ResetCameraMessage : core::MessageBase { };

struct MoveCameraMessage : core::MessageBase {
    glm::vec3 Position{0};
    glm::vec3 Rotation{0}; // degrees about each axis
    bool IsFlipped = false; // The camera stands on the far side of the pitch.
};

struct CameraFollowObjectMessage : core::MessageBase {
    engine::Handle<engine::Object> Follow; // An empty handle ends the following.
};

// While the input is locked, clicks select nothing.
struct LockCameraInputMessage : core::MessageBase {
    bool LockInput = false;
};

// Brings a cell into the middle of the view.
struct FocusMessage : core::MessageBase {
    world::Cell Cell;
    bool Tween = false;
    bool LockInputAfterwards = false;
    std::optional<world::Rectangle2D> FocusedBounds; // From now on the middle of the view stays inside.
    std::function<void(world::Cell)> OnFocused; // It is called when a tweened move has arrived.
};

// Lifts the lock and the bounds of the last focus.
struct UnfocusMessage : core::MessageBase { };

}
