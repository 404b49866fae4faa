#pragma once

#include "model/core/MongoId.h"
#include "park/ParkSimulator.h"
#include "park/entities/PinModule.h"
#include "park/paths/IConstructionStateListener.h"
#include "park/paths/PathFinder.h"

namespace park {

// What the club keeps of an object that visitors must be able to reach.
class IPathConnectorData {
public:
    virtual ~IPathConnectorData() = default;
    virtual core::MongoId Id() const = 0;
    virtual bool ConnectedToEntrance() const = 0;
    virtual void SetConnectedToEntrance(bool connected) = 0; // The server is told too.
};

struct EntranceConnectionChangedMessage : core::MessageBase {
    engine::Ref<IPathConnectorData> Connector;
    engine::Handle<world::GameEntity> Entity;
};

// Watches whether a path leads from the park's entrance to the entity's spots, of which the first that lies
// on a path decides. While none does it shows a red pin. The club learns of a change at the next game tick at
// which the entity is placed. The entity needs an IActionSpotProviderModule.
class PathNetworkConnectionModule final : public world::IGameEntityModule,
                                          public world::IGameEntityStateListener,
                                          public world::ISpatialStateListener,
                                          public park_view::IPinActionHandler,
                                          public ISimulationListener,
                                          public IConstructionStateListener {
public:
    using EntityAction = std::function<void(world::GameEntity&)>;

    // `startPlacementMode` lets the player move the entity, which the pin's popup offers.
    PathNetworkConnectionModule(const engine::Ref<IPathConnectorData>& connectionData,
        core::Service<core::IMessageBus> bus, PathManager& pathManager, PinModule& pinModule,
        EntityAction startPlacementMode);

    bool IsConnected() const { return _connectionData->ConnectedToEntrance(); }
    // It runs by itself when the paths change. A provider whose spots arrive later must call it then.
    void CheckForConnection();

    void OnEntityStateChanged(world::GameEntityState oldState, world::GameEntityState newState) override;
    void OnSpatialMoved(world::Cell, world::Cell, const world::CellSet&) override { }
    void OnSpatialRotated(const world::CellSet&, float) override { }
    void OnDeformed(const world::CellSet&) override { CheckForConnection(); }
    void OnConstructionStarted() override { }
    void OnConstructionFinished() override { CheckForConnection(); }
    void AdvanceSimulation(const ParkState&) override { }
    void UpdateSimulation() override;
    void CommitPinAction(park_view::Pin& pin) override;
    void Dispose() override { _networkChanges.End(); }

private:
    void ToggleConnected(bool connected);

    engine::Ref<IPathConnectorData> _connectionData;
    core::Service<core::IMessageBus> _messageBus;
    engine::Handle<PathManager> _pathManager;
    engine::Handle<PinModule> _pinModule;
    EntityAction _startPlacementMode;
    engine::Ref<park_view::PinConfig> _notConnectedPin;
    PathFinder _finder;
    bool _connected; // What the last search found.
    engine::Subscription _networkChanges;
};

}
