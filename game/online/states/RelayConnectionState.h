#pragma once

#include "core/MessageBus.h"
#include "engine/scene/Routine.h"
#include "online/RelayClient.h"
#include "online/RelayConnectionManager.h"

#include <functional>
#include <optional>
#include <string>

namespace online {

// What each state hands on to the next. The connection manager owns it.
struct ConnectionContext {
    ~ConnectionContext() { ReconnectRoutine.Stop(); }

    core::Service<core::IMessageBus> Bus;
    core::Service<IRelayClient> Client;
    IRelayConnectionManager& Manager;

    engine::Ref<match_flow::VOGameTemplate> SearchTemplate{};
    RoomProperties DesiredRoomProperties{}; // for a room that the search creates
    std::string CurrentRoomName{}; // the room that the search has just left to look further
    std::string MatchRoomName{}; // from the moment an opponent is found until this side means to leave

    engine::RoutineHandle ReconnectRoutine{};
    std::optional<double> ConnectionLostTimestamp{}; // By the clock: from then on, a failure is final.

    // Each runs once: after the next connection, after a room was left, and after one was created.
    std::function<void()> MasterConnectionFinishedCallback{}, LeaveRoomCallback{}, CreateRoomCallback{};
};

// The behaviour of one phase of online play. The connection manager tells it what the relay's client reports.
class IRelayConnectionState {
public:
    virtual ~IRelayConnectionState() = default;

    virtual ConnectionState Kind() const = 0;
    virtual void Enter() { } // It has become the active one.
    virtual void Terminate() { } // It is about to be replaced.
    // Ends online play, and says why in a popup whose texts have this key with "_title" and "_text".
    virtual void GiveUp(const std::string& reason) = 0;

    virtual void OnConnectionEstablished() { }
    virtual void OnFailedToConnectToRelay(DisconnectCause) { }
    virtual void OnConnectionFail(DisconnectCause) { }
    virtual void OnDisconnectedFromRelay() { }
    virtual void OnJoinedLobby() { }
    virtual void OnLeftLobby() { }
    virtual void OnCreatedRoom() { }
    virtual void OnJoinedRoom() { }
    virtual void OnLeftRoom() { }
    virtual void OnCreateRoomFailed(RoomError) { }
    virtual void OnRandomJoinFailed(RoomError) { }
    virtual void OnJoinRoomFailed(RoomError) { }
    virtual void OnPlayerConnected(const RelayPlayer&) { }
    virtual void OnPlayerDisconnected(const RelayPlayer&) { }
    virtual void OnPlayerActivityChanged(const RelayPlayer&) { }
};

class AbstractRelayConnectionState : public IRelayConnectionState {
public:
    explicit AbstractRelayConnectionState(ConnectionContext& context);

    void GiveUp(const std::string& reason) override; // It leads to the main window.

    ConnectionContext& Context;

protected:
    static double Now();
    static engine::RoutineHandle Start(engine::Routine routine);
    // For a server that is out of reach: returns the reason as given, unless it is a friend's server.
    static std::string ReasonFor(const char* reason);
    void ShowPopup(const std::string& reason) const; // It appears during a match too.
    void StopReconnecting();

    core::IMessageBus& _bus;
    IRelayClient& _client;
};

// A state that mends a lost connection: it tries every 2 seconds, until its patience ends.
class ReconnectingState : public AbstractRelayConnectionState {
public:
    using AbstractRelayConnectionState::AbstractRelayConnectionState;

    void OnFailedToConnectToRelay(DisconnectCause cause) final;
    void OnConnectionFail(DisconnectCause cause) final;

protected:
    virtual double Patience() const { return 20; } // seconds from the first failure
    void Reconnect();
    void FinalConnectionLost() { GiveUp(ReasonFor("popup_relay_connection_broke")); }
};

}
