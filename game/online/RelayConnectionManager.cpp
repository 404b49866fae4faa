/*
 * Runs the way into and out of a match as a set of states, one of which is active. Calls from the
 * game and messages on the bus switch the state, while the client's callbacks are logged and,
 * except for changed player properties, handed to the active state. SwitchTo terminates the old
 * state, keeps it until the next update and enters the new one. The states are made from one
 * context, whose hooks run once each, after the active state has heard of the connection, the
 * created room or the room that was left.
 */
#include "online/RelayConnectionManager.h"

#include "app/account/UserMessages.h"
#include "core/Initializer.h"
#include "core/Updater.h"
#include "match/Game.h"
#include "model/app/ClientLoginData.h"
#include "model/app/GetUserResponse.h"
#include "model/core/EpochTime.h"
#include "model/match_flow/VOGameTemplate.h"
#include "online/RelayDebugLogHelper.h"
#include "online/RelayMessages.h"
#include "online/states/ConnectionStates.h"

#include <fmt/format.h>

#include <utility>
#include <vector>

namespace online {
namespace {

using enum ConnectionState;
using State = IRelayConnectionState;

int64_t Now() { return core::EpochTime::NOW().ToLong(); }

void Warn(const std::string& text) { LogRelay(text, core::LogLevel::Warning); }

// The text is completed by the action: "join random" with error 3 gives "Failed to join random
// Room, ErrorCode: 3", followed by the message.
void WarnOfRoom(const char* what, RoomError error, const std::string& message)
{
    Warn(
        fmt::format("Failed to {} Room, ErrorCode: {}, Message: {}", what, static_cast<int>(error), message));
}

// The hook is taken first, so that it may set the next one.
void RunOnce(std::function<void()>& hook)
{
    // An empty hook does nothing.
    if (const std::function<void()> taken = std::exchange(hook, nullptr))
        taken();
}

class RelayConnectionManager final : public IRelayConnectionManager,
                                     public core::IUpdatable,
                                     private IRelayListener {
public:
    // The members are set up in the order of their declaration, and the idle state needs the
    // finished context. This first state is only made; Enter is called for those that SwitchTo
    // brings in.
    RelayConnectionManager(core::Service<core::IMessageBus> bus, core::Service<IRelayClient> client)
        : _client(client)
        , _context{.Bus = bus, .Client = client, .Manager = *this}
        , _activeState(MakeConnectionStateIdle(_context))
    {
        _tokens.push_back(client->AddListener(*this));
        _tokens.push_back(RelayDebugLogHelper::RegisterForLogs());
        _tokens.push_back(bus->Subscribe<RelayFoundRoomMessage>([this](auto&) {
            // A repeated message must not start the state again, and one that comes after the game
            // must not lead back into it.
            if (!IsOfflineMode() && ActiveState() != Ingame && ActiveState() != AfterGame)
                SwitchTo(MakeConnectionStateIngame(_context));
        }));
        _tokens.push_back(bus->Subscribe<match::GameEndedMessage>([this](auto& message) {
            // The game is asked as well as the client, since the mode may have changed since the
            // game began.
            if (!IsOfflineMode() && !message.Game->IsOffline() && ActiveState() != AfterGame)
                SwitchTo(MakeConnectionStateAfterGame(_context));
        }));
        _tokens.push_back(
            bus->Subscribe<core::DeInitializeApplicationMessage>([this](auto&) { DisconnectService(); }));
        _userDataToken = bus->Subscribe<app::UserDataReceivedMessage>([this](auto& message) {
            // Only the first user data counts, as the subscription ends itself. The client sends
            // the id when it opens a connection, so it has no effect on one that is already open.
            _client->Settings.UserId = message.UserData->Id.Value();
            _userDataToken.End();
        });
    }

    void ConnectService(std::function<void()> finishedCallback) override
    {
        // The hook is set before Connect and replaces one that is still waiting. If the client is
        // connected already, it reports the connection again in a later frame, so the callback
        // still runs.
        _context.MasterConnectionFinishedCallback = std::move(finishedCallback);
        _client->Connect(std::string(app::kGameVersion));
    }

    void DisconnectService() override
    {
        // Leaving comes first because the client ignores it once it is disconnected, and the
        // player would keep his place in the room as an inactive one. OnDisconnected comes in a
        // later frame and reaches the idle state.
        _client->LeaveRoom();
        SwitchTo(MakeConnectionStateIdle(_context));
        _client->Disconnect();
    }

    void StartMatchmaking(const engine::Ref<match_flow::VOGameTemplate>& searchTemplate) override
    {
        // League games have a matchmaking state of their own; any other type shares the general
        // one.
        const bool isLeague = searchTemplate->Type == match_flow::GameType::League;
        SwitchTo(isLeague ? MakeConnectionStateLeagueMatchmaking(_context, searchTemplate)
                          : MakeConnectionStateMatchmaking(_context, searchTemplate));
    }

    void StartCustomGameMatchmaking(const engine::Ref<match_flow::VOGameTemplate>& searchTemplate,
        const core::MongoId& opponentUserId, bool isMasterClient) override
    {
        SwitchTo(
            MakeConnectionStateCustomMatchmaking(_context, searchTemplate, opponentUserId, isMasterClient));
    }

    bool IsOfflineMode() const override { return _client->Hosting() == HostingOption::OfflineMode; }
    void SetOfflineMode(bool enable) override
    {
        // The client changes first, so the new state is entered with the right mode. It tells its
        // listeners nothing of this, so the state has to be switched here.
        _client->SetHosting(enable ? HostingOption::OfflineMode : HostingOption::BestRegion);
        // The wanted state is compared and not the mode: turning offline mode off during
        // matchmaking leads to Idle, even if it was off before.
        if (ActiveState() != (enable ? Offline : Idle))
            SwitchTo(enable ? MakeConnectionStateOffline(_context) : MakeConnectionStateIdle(_context));
    }

    void LockCurrentRoom() override
    {
        // The client ignores this call from other players too; the check also keeps them from
        // logging a room as closed.
        if (!_client->IsMasterClient())
            return;
        _client->SetRoomAccess(false, false);
        LogRelay("Closed current room");
    }

    void ResetBestRegion(std::function<void()> finishedCallback) override
    {
        // An open connection would only be reported again. Ending it first makes the client
        // connect anew.
        if (_client->IsConnected())
            DisconnectService();
        _client->ResetBestRegion();
        // The region is empty until the connection stands, so the callback waits for that. It runs
        // before the disconnect, and the region remains known afterwards. The callback is copied
        // into the hook, which outlives this call.
        ConnectService([this, finishedCallback] {
            if (finishedCallback)
                finishedCallback();
            DisconnectService();
        });
    }

    ConnectionState ActiveState() const override { return _activeState->Kind(); }
    const std::string& MatchRoom() const override { return _context.MatchRoomName; }
    std::string CurrentServerRegion() const override { return _client->BestRegion(); }

    void SetUpdater(core::Service<core::IUpdater> updater) override { updater->AddUpdatable(*this); }
    bool OnFixedUpdate(float) override { return true; }
    bool TimedUpdate(float) override
    {
        // The calls from inside which these states were replaced have returned by now.
        _replacedStates.clear();
        return true;
    }

private:
    void SwitchTo(std::unique_ptr<State> next)
    {
        // The old state is still the active one while it terminates, and the new one is active
        // before it is entered. Enter may therefore switch again: the state that is being entered
        // then moves to _replacedStates and stays alive until its call returns.
        _activeState->Terminate();
        _replacedStates.push_back(std::exchange(_activeState, std::move(next)));
        _activeState->Enter();
    }

    // Gives an empty text outside a room, so it can be logged at any time.
    std::string RoomText() const { return _client->CurrentRoom() ? _client->CurrentRoom()->ToString() : ""; }

    void OnConnectedToMaster() override
    {
        LogRelay("Connected to Master Server, new region: " + _client->Region());
        // The state hears of the connection before the hook runs, because the hook may disconnect
        // and so replace the state.
        _activeState->OnConnectionEstablished();
        RunOnce(_context.MasterConnectionFinishedCallback);
    }
    void OnFailedToConnect(DisconnectCause cause) override
    {
        Warn("Couldn't connect to relay server, cause: " + engine::NameOf(cause));
        _activeState->OnFailedToConnectToRelay(cause);
    }
    void OnConnectionFail(DisconnectCause cause) override
    {
        Warn("Connection failed after it was already established, cause: " + engine::NameOf(cause));
        _activeState->OnConnectionFail(cause);
    }
    void OnMaxCcuReached() override
    {
        // No cause comes with this call, so the state gets the key of a text instead.
        // OnDisconnected follows and goes to whichever state is active by then.
        _activeState->GiveUp("popup_max_ccu_reached");
        Warn("Too many concurrent players, no free space on server.");
    }
    void OnDisconnected() override
    {
        LogRelay(fmt::format("Disconnected from Relay Network at {}", Now()));
        _activeState->OnDisconnectedFromRelay();
    }

    void OnJoinedLobby() override
    {
        LogRelay("Joined Lobby: default");
        _activeState->OnJoinedLobby();
    }
    void OnLeftLobby() override
    {
        LogRelay("Left Lobby: default");
        _activeState->OnLeftLobby();
    }
    void OnCreatedRoom() override
    {
        LogRelay(fmt::format("Created new Room: {} at {}", RoomText(), Now()));
        _activeState->OnCreatedRoom();
        // This runs before OnJoinedRoom, which the client reports next, unless the hook or the
        // state ends the connection.
        RunOnce(_context.CreateRoomCallback);
    }
    void OnJoinedRoom() override
    {
        LogRelay(fmt::format("This player joined Room: {} at {}", RoomText(), Now()));
        _activeState->OnJoinedRoom();
    }
    void OnLeftRoom() override
    {
        // The client has dropped the room already, so only the time can be logged.
        LogRelay(fmt::format("Left Room at {}", Now()));
        _activeState->OnLeftRoom();
        // The client is on the master again by now, so the hook may enter another room at once.
        RunOnce(_context.LeaveRoomCallback);
    }
    void OnCreateRoomFailed(RoomError error, const std::string& message) override
    {
        WarnOfRoom("create", error, message);
        _activeState->OnCreateRoomFailed(error);
    }
    void OnRandomJoinFailed(RoomError error, const std::string& message) override
    {
        WarnOfRoom("join random", error, message);
        _activeState->OnRandomJoinFailed(error);
    }
    void OnJoinRoomFailed(RoomError error, const std::string& message) override
    {
        WarnOfRoom("join", error, message);
        _activeState->OnJoinRoomFailed(error);
    }

    void OnPlayerConnected(const RelayPlayer& player) override
    {
        LogRelay(fmt::format("Other player connected to room: {} at {}", player.ToString(), Now()));
        _activeState->OnPlayerConnected(player);
    }
    void OnPlayerDisconnected(const RelayPlayer& player) override
    {
        LogRelay(fmt::format("Other player left room: {} at {}", player.ToString(), Now()));
        _activeState->OnPlayerDisconnected(player);
    }
    void OnPlayerActivityChanged(const RelayPlayer& player) override
    {
        LogRelay(fmt::format("Activity change, player {} is now {}", player.ToString(),
            player.IsInactive ? "inactive" : "active"));
        _activeState->OnPlayerActivityChanged(player);
    }
    void OnPlayerPropertiesChanged(const RelayPlayer& player) override
    {
        // This is only logged and no state is told.
        LogRelay(fmt::format(
            "Player properties changed for player {} properties: master client", player.ToString()));
    }

    core::Service<IRelayClient> _client;
    ConnectionContext _context;
    std::unique_ptr<State> _activeState;
    // A state is mostly replaced from inside one of its own calls, so it stays until the next frame.
    std::vector<std::unique_ptr<State>> _replacedStates;
    // The subscriptions are declared after the context and the states that their handlers use, so
    // they are destroyed before them.
    std::vector<engine::Subscription> _tokens;
    engine::Subscription _userDataToken;
};

}

std::unique_ptr<IRelayConnectionManager> MakeRelayConnectionManager(
    core::Service<core::IMessageBus> bus, core::Service<IRelayClient> client)
{
    return std::make_unique<RelayConnectionManager>(bus, client);
}

}
