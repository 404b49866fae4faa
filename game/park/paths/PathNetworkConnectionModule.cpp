#include "park/paths/PathNetworkConnectionModule.h"

#include "core/Localization.h"
#include "feedback/popups/PopupMessages.h"
#include "park_view/marks/Pin.h"
#include "world/GameEntity.h"

namespace park {
namespace {

using world::GameEntityState;

constexpr const char* kIcon = "icon_error";

engine::Ref<park_view::PinConfig> MakeNotConnectedPin()
{
    const auto pin = engine::MakeRef<park_view::PinConfig>(
        "pathnetwork_not_connected_pin", park_view::PinBaseType::RedPin);
    pin->OffsetY = 100;
    pin->IconName = kIcon;
    pin->Depth = 2;
    pin->RemoveOnClick = false;
    return pin;
}

}

PathNetworkConnectionModule::PathNetworkConnectionModule(
    const engine::Ref<IPathConnectorData>& connectionData, core::Service<core::IMessageBus> bus,
    PathManager& pathManager, PinModule& pinModule, EntityAction startPlacementMode)
    : _connectionData(connectionData)
    , _messageBus(bus)
    , _pathManager(&pathManager)
    , _pinModule(&pinModule)
    , _startPlacementMode(std::move(startPlacementMode))
    , _notConnectedPin(MakeNotConnectedPin())
    , _connected(connectionData->ConnectedToEntrance())
    , _networkChanges(pathManager.RegisterForPathNetworkChanges([this] { CheckForConnection(); }))
{
}

void PathNetworkConnectionModule::CheckForConnection()
{
    if (!_pathManager->Initialized() || !Owner())
        return;
    const auto provider = Owner()->GetModule<IActionSpotProviderModule>();
    const ActionSpotList* const spots = provider ? provider->ActionSpots() : nullptr;
    if (!spots)
        return;
    engine::Handle<NavRect> goal;
    for (const auto& spot : *spots) {
        if (spot && !goal)
            goal = _pathManager->GetNavRectContainingCell(spot->Cell());
    }
    ToggleConnected(_finder.FindPath(_pathManager->ParkEntrance, goal));
}

void PathNetworkConnectionModule::ToggleConnected(bool connected)
{
    _connected = connected;
    if (connected)
        _pinModule->HidePin(_notConnectedPin);
    else
        _pinModule->ShowPin(_notConnectedPin);
}

void PathNetworkConnectionModule::OnEntityStateChanged(GameEntityState, GameEntityState newState)
{
    if (newState == GameEntityState::Placing)
        _pinModule->HidePin(_notConnectedPin);
    else if (newState == GameEntityState::Default)
        CheckForConnection();
}

void PathNetworkConnectionModule::UpdateSimulation()
{
    if (!Owner() || Owner()->CurrentState() != GameEntityState::Default || IsConnected() == _connected)
        return;
    _connectionData->SetConnectedToEntrance(_connected);
    _messageBus->Publish(EntranceConnectionChangedMessage{this, _connectionData, Owner()});
}

void PathNetworkConnectionModule::CommitPinAction(park_view::Pin& pin)
{
    using core::Loca;
    if (pin.Config() != _notConnectedPin)
        return;
    // The entity may be gone by the time that the player answers.
    const auto replace = [owner = Owner(), start = _startPlacementMode](feedback::INotification&) {
        if (owner)
            start(*owner);
    };
    const feedback::NotificationButtons buttons{{Loca::Get("pathnetwork_not_connected_replace"), replace},
        {Loca::Get("pathnetwork_not_connected_later")}};
    _messageBus->Publish(feedback::ShowTextMessage(this, Loca::Get("pathnetwork_not_connected_text"),
        Loca::Get("pathnetwork_not_connected_title"), kIcon, buttons));
}

}
