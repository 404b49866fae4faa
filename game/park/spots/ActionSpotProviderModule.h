#pragma once

#include "park/paths/PathManager.h"
#include "park/spots/AbstractActionSpot.h"
#include "world/EntityModules.h"

namespace park {

// Gives an object a spot in each cell that borders it. They are made anew whenever it comes into the state
// Default.
class ActionSpotProviderModule : public world::IGameEntityModule,
                                 public world::IGameEntityStateListener,
                                 public IActionSpotProviderModule {
public:
    void Refresh();

    const ActionSpotList* ActionSpots() const override { return &_actionSpots; }
    void OccupyAllActionSpots(bool enabled) override;
    void OnEntityStateChanged(world::GameEntityState oldState, world::GameEntityState newState) override;
    void Dispose() override { RemoveActionSpots(); }

protected:
    explicit ActionSpotProviderModule(PathManager& pathManager)
        : _pathManager(&pathManager)
    {
    }

    virtual engine::Ref<AbstractActionSpot> CreateActionSpot(world::Cell cell) const = 0;

private:
    void CreateActionSpots();
    void RemoveActionSpots();

    engine::Handle<PathManager> _pathManager;
    std::vector<engine::Ref<AbstractActionSpot>> _owned;
    ActionSpotList _actionSpots; // the same, as others know them
};

}
