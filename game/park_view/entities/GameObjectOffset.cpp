#include "park_view/entities/GameObjectOffset.h"

#include "engine/scene/Transform.h"

#include <glm/trigonometric.hpp>

#include <cmath>

namespace park_view {

const engine::Table GameObjectOffset::kTable =
    engine::Describe<GameObjectOffset, engine::Component>("GameObjectOffset");

void GameObjectOffset::Created() { _baseOffset = Transform().LocalPosition(); }

// For quarter turns each factor is 1 or -1, which mirrors the offset to the side where the cells now lie.
void GameObjectOffset::AdjustOffset(float rotation)
{
    const float cosine = std::cos(glm::radians(rotation)), sine = std::sin(glm::radians(rotation));
    Transform().SetLocalPosition(_baseOffset * glm::vec3(cosine - sine, 1, sine + cosine));
}

}
