#pragma once

#include "engine/base/Handle.h"

namespace world {
class GameEntity;
}

namespace park_view {

// What came of a pointer's ray into the world.
struct RaycastResult {
    bool Handled = false; // Somebody has answered to it.
    bool Hit = false;
    engine::Handle<world::GameEntity> Entity; // It is null when the ray met no entity.
};

}
