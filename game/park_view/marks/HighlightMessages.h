#pragma once

#include "core/MessageBus.h"
#include "world/EntityManager.h"

#include <glm/vec2.hpp>

#include <string>

namespace park_view {

// Replaces the bouncing arrows that tell how well entities would take what is being dragged. A message
// without entities removes them.
struct ShowEntityHighlightArrowsMessage : core::MessageBase {
    world::Entities GoodEntities, MedEntities, BadEntities;
    glm::ivec2 Offset{0}; // canvas units
    bool MovingEntities = false; // The arrows follow them, instead of staying where they stand now.
};

// These four ask for an icon or a text above an entity. No view shows either.
struct ShowEntityIconMessage : core::MessageBase {
    engine::Handle<world::GameEntity> Entity;
    std::string Icon, BaseImage;
};

struct HideEntityIconMessage : core::MessageBase {
    engine::Handle<world::GameEntity> Entity;
};

struct ShowEntityInfoMessage : core::MessageBase {
    engine::Handle<world::GameEntity> Entity;
    std::string InfoText;
};

struct HideEntityInfoMessage : core::MessageBase {
    engine::Handle<world::GameEntity> Entity;
};

}
