#pragma once

#include "core/MessageBus.h"
#include "engine/base/Colour.h"
#include "engine/base/Ref.h"

#include <glm/vec3.hpp>

// What planned actions ask to have drawn on the grass. All points are world points.
namespace park_view {

// The arrow of a planned run or kick. The action keeps the record and changes it in place.
struct PlayerArrow {
    glm::vec3 Position{0};
    glm::vec3 Target{0};
    bool MoveArrow = false; // A run, and not a kick.
};

// Where a keeper's long kick comes down.
struct ImpactZoneData {
    glm::vec3 Source{0};
    glm::vec3 Target{0};
    float Radius = 1;
    float MaxDistance = 0;
};

// May come again for an arrow that is already shown.
struct ShowArrowMessage : core::MessageBase {
    engine::Ref<PlayerArrow> Arrow;
};

struct HideArrowMessage : core::MessageBase {
    engine::Ref<PlayerArrow> Arrow;
};

struct HideAllArrowsMessage : core::MessageBase { };

// The cone shows how far a pass or a shot may stray.
struct ShowConeMessage : core::MessageBase {
    glm::vec3 Position;
    float StartWidth;
    float EndWidth;
    float Length;
    glm::vec3 LookAtTarget;
    float MaxDistance;
    engine::Colour StartColor;
    engine::Colour MiddleColor;
    engine::Colour EndColor;
    float ExtraLength; // The ball rolls this many times the length.
    float BallRadius;
};

struct HideConeMessage : core::MessageBase { };

struct ShowImpactZoneMessage : core::MessageBase {
    engine::Ref<ImpactZoneData> Zone;
};

struct HideImpactZoneMessage : core::MessageBase { };

}
