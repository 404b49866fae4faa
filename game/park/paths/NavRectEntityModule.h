#pragma once

#include "park/paths/PathManager.h"
#include "world/EntityModules.h"

namespace park {

// Makes a ground tile one rectangle of the paths, on which agents stroll. While the tile is being placed its
// rectangle stays where it was.
class NavRectEntityModule final : public world::IGameEntityModule, public world::IGameEntityStateListener {
public:
    // The owner must have its place and its cells by now.
    NavRectEntityModule(PathManager& pathManager, const world::GameEntity& owner);

    void OnEntityStateChanged(world::GameEntityState oldState, world::GameEntityState newState) override;
    void Dispose() override;

private:
    engine::Handle<PathManager> _pathManager;
    engine::Ref<NavRect> _rect;
};

}
