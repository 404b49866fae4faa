#pragma once

#include "core/MessageBus.h"
#include "world/EntityManager.h"

#include <glm/vec2.hpp>

namespace park_view {

// Replaces the bouncing arrows that tell how well entities would take what is being dragged. A message
// without entities removes them.
struct ShowEntityHighlightArrowsMessage : core::MessageBase {
    world::Entities GoodEntities, MedEntities, BadEntities;
    glm::ivec2 Offset{0}; // canvas units
};

}
