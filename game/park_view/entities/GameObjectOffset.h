#pragma once

#include "engine/scene/Component.h"

#include <glm/vec3.hpp>

namespace park_view {

// Keeps a model whose pivot is the middle of its footprint on the cells of its entity. The entity's root
// object turns about the footprint's corner, and that corner stays where it is.
//     Bench < models/bench at="1 0 0.5" + GameObjectOffset
class GameObjectOffset final : public engine::Component {
public:
    void AdjustOffset(float rotation); // The rotation is the entity's, a quarter turn in degrees.

    static const engine::Table kTable;

private:
    void Created() override;

    glm::vec3 _baseOffset{0};
};

}
