#pragma once

#include "park/entities/GameObjectDefinition.h"
#include "park/paths/IConstructionStateListener.h"
#include "park/paths/PathManager.h"

namespace park {

// Makes each of the WalkableCells of an object a rectangle of the paths, on which agents pass but do not
// stroll. They are laid anew whenever the object comes into the state Default, and are away during work on
// it.
class NavRectsEntityModule final : public world::IGameEntityModule,
                                   public world::IGameEntityStateListener,
                                   public IConstructionStateListener {
public:
    // The first rectangle of an entrance is the manager's ParkEntrance for as long as it exists.
    enum class Role { Passage, Entrance };

    NavRectsEntityModule(PathManager& pathManager, const GameObjectDefinition& def, Role role)
        : _pathManager(&pathManager)
        , _walkableCells(def.WalkableCells.value_or(world::CellSet()))
        , _role(role)
    {
    }

    void OnEntityStateChanged(world::GameEntityState, world::GameEntityState) override { UpdateNavRects(); }
    void OnConstructionStarted() override { RemoveNavRects(); }
    void OnConstructionFinished() override { UpdateNavRects(); }
    void Dispose() override { RemoveNavRects(); }

private:
    world::CellSet PlacedCells() const;
    void UpdateNavRects();
    void RegisterNavRects();
    void RemoveNavRects();

    engine::Handle<PathManager> _pathManager;
    world::CellSet _walkableCells;
    Role _role;
    std::vector<engine::Ref<NavRect>> _rects;
};

}
