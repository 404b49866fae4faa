#pragma once

namespace engine {
class Object;
}
namespace world {
class GameEntity;
}

namespace park_view {

// Dims the world, and draws the entity's model above that. It lasts until the returned object, which hangs
// below the camera of the world, is hidden or destroyed.
engine::Object& DimAllBut(const world::GameEntity& entity);

}
