#pragma once

#include "core/MessageBus.h"
#include "world/EntityManager.h"

namespace park_view {

// The tiles that are chosen for removal, which are marked as invalid cells. The choice passes from one
// removal mode to the next. A tile that goes meanwhile is passed over.
class GroundChoice {
public:
    static bool IsGround(const engine::Handle<world::GameEntity>& entity);

    void Toggle(world::GameEntity& tile);
    void ShowMarks() const;
    void HideMarks() const;
    void RemoveAll();

private:
    world::Entities _toRemove;
    core::EnsuredService<core::IMessageBus> _bus;
};

}
