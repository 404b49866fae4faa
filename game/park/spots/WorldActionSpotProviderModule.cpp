#include "park/spots/WorldActionSpotProviderModule.h"

#include "engine/scene/Object.h"
#include "park/paths/PathNetworkConnectionModule.h"
#include "park/spots/WorldActionSpot.h"
#include "world/GameEntity.h"

namespace park {

void WorldActionSpotProviderModule::OccupyAllActionSpots(bool enabled)
{
    if (_actionSpots)
        SetOccupied(*_actionSpots, enabled);
}

void WorldActionSpotProviderModule::OnRendererInit()
{
    Unregister();
    const std::vector<IActionSpot*> spots = park_view::ModelOf(*Owner())->GetAllBelow<IActionSpot>();
    _actionSpots.emplace(spots.begin(), spots.end());
    Register();
}

void WorldActionSpotProviderModule::OnEntityStateChanged(world::GameEntityState, world::GameEntityState)
{
    Unregister();
    Register();
}

void WorldActionSpotProviderModule::Register()
{
    if (!_actionSpots || Owner()->CurrentState() != world::GameEntityState::Default)
        return;
    for (const auto& spot : *_actionSpots) {
        if (spot)
            _pathManager->RegisterActionSpot(spot);
    }
    _registered = true;
    if (const auto connection = Owner()->GetModule<PathNetworkConnectionModule>())
        connection->CheckForConnection();
}

void WorldActionSpotProviderModule::Unregister()
{
    if (!std::exchange(_registered, false))
        return;
    for (const auto& spot : *_actionSpots) {
        _pathManager->UnRegisterActionSpot(spot);
        if (const auto inModel = engine::HandleCast<WorldActionSpot>(spot))
            inModel->CancelAllJobs();
    }
}

void WorldActionSpotProviderModule::Forget()
{
    Unregister();
    _actionSpots.reset();
}

}
