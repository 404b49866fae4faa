#include "park/spots/ActionSpotProviderModule.h"

#include "park/spots/Claim.h"
#include "world/GameEntity.h"

namespace park {

void ActionSpotProviderModule::Refresh()
{
    RemoveActionSpots();
    CreateActionSpots();
}

void ActionSpotProviderModule::OccupyAllActionSpots(bool enabled) { SetOccupied(_actionSpots, enabled); }

void ActionSpotProviderModule::OnEntityStateChanged(world::GameEntityState, world::GameEntityState newState)
{
    if (newState == world::GameEntityState::Default)
        Refresh();
}

void ActionSpotProviderModule::CreateActionSpots()
{
    const world::CellSet border = Owner()->Spatial->OccupiedCells().GetBorderingCells(false);
    for (const world::Cell cell : border) {
        IActionSpot* const spot = _owned.emplace_back(CreateActionSpot(cell)).Get();
        _actionSpots.push_back(spot);
        _pathManager->RegisterActionSpot(spot);
    }
}

void ActionSpotProviderModule::RemoveActionSpots()
{
    for (const auto& spot : std::exchange(_actionSpots, {}))
        _pathManager->UnRegisterActionSpot(spot);
    _owned.clear();
}

}
