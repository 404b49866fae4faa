#include "match_flow/GameManager.h"
#include "match_flow/result/GameRewardManager.h"
#include "online/RelayMessages.h"
#include "online/states/ConnectionStates.h"
#include "park/ParkSimulator.h"

// The two states in which no opponent is sought or played.
namespace online {
namespace {

// Nothing is sought or played. The client may be connected all the same, so that a search begins sooner.
class ConnectionStateIdle final : public AbstractRelayConnectionState {
public:
    using AbstractRelayConnectionState::AbstractRelayConnectionState;

    ConnectionState Kind() const override { return ConnectionState::Idle; }

    void Enter() override
    {
        StopReconnecting();
        Context.SearchTemplate = nullptr;
        Context.DesiredRoomProperties = {};
        Context.CurrentRoomName.clear();
        Context.MasterConnectionFinishedCallback = Context.LeaveRoomCallback = Context.CreateRoomCallback =
            nullptr;
        _park->MatchRunning = false;
    }
    void Terminate() override { _park->MatchRunning = true; }

    // Without a connection the notice of a result is missed, and a result that waits bars the next match.
    void OnConnectionEstablished() override { _rewards->CheckGameResults(); }
    void OnFailedToConnectToRelay(DisconnectCause) override
    {
        GiveUp(ReasonFor("popup_relay_connection_failed"));
    }
    void OnConnectionFail(DisconnectCause) override { GiveUp(ReasonFor("popup_relay_connection_broke")); }

private:
    core::EnsuredService<park::ParkSimulator> _park;
    core::EnsuredService<match_flow::IGameRewardManager> _rewards;
};

// A match against the computer or a replay runs. Its rooms exist on this machine alone.
class ConnectionStateOffline final : public AbstractRelayConnectionState {
public:
    using AbstractRelayConnectionState::AbstractRelayConnectionState;

    ConnectionState Kind() const override { return ConnectionState::Offline; }

    void OnCreatedRoom() override
    {
        _bus.Publish(RelayFoundRoomMessage{this});
        _games->RetrieveGame();
    }
    void OnJoinedRoom() override { _bus.Publish(RelayFoundRoomMessage{this}); }

private:
    core::EnsuredService<match_flow::IGameManager> _games;
};

}

NewState MakeConnectionStateIdle(ConnectionContext& context)
{
    return std::make_unique<ConnectionStateIdle>(context);
}

NewState MakeConnectionStateOffline(ConnectionContext& context)
{
    return std::make_unique<ConnectionStateOffline>(context);
}

}
