/*
 * Keeps the game's view of its relay connection and turns what the link brings into calls to the
 * listeners. An operation sends a request or, offline, queues its own answer. TimedUpdate adds the
 * link's arrivals to _due and then runs that queue as _reporting, so a listener is not called from
 * inside an operation. News goes through Take and a lost connection through Lose, and both bring
 * state and room up to date before they tell the listeners. Ending a connection on purpose empties
 * both queues and raises _connection, by which Tell notices it.
 */
#include "online/RelayClient.h"

#include "core/Config.h"
#include "core/Updater.h"
#include "engine/base/Log.h"
#include "model/online/RulesVersion.h"
#include "net/ServerAddress.h"
#include "online/RelayLink.h"

#include <algorithm>
#include <utility>

namespace online {
namespace {

using Listener = IRelayListener;

const RelayPlayer* FindPlayer(const RelayRoom& room, int actorNumber)
{
    const auto found = std::ranges::find(room.Players, actorNumber, &RelayPlayer::ActorNumber);
    return found == room.Players.end() ? nullptr : &*found;
}

// The default lobby is sent as an empty one, so anything else that the caller has set in it is
// dropped.
RelayLobby AsSent(const RelayLobby& lobby) { return lobby.Type == LobbyType::Default ? RelayLobby() : lobby; }

class RelayClient final : public IRelayClient, public core::IUpdatable, public core::IConfigurable {
public:
    RelayClient(core::Service<net::IHttpTransport> transport, core::Service<net::IRemoteServices> remote)
        : _link(transport, remote)
    {
    }

    void Configure(const core::IConfig& config) override
    {
        Settings.AppId = config.GetValue("relay/appid").value_or("");
        // Both regions start out the same. Without a configured region, the host of the remote
        // endpoint takes its place.
        _bestRegion = _region = config.GetValue("relay/region")
                                    .value_or(net::HostOf(config.GetValue("remote/endpoint").value_or("")));
    }

    void SetUpdater(core::Service<core::IUpdater> updater) override { updater->AddUpdatable(*this); }
    bool OnFixedUpdate(float) override { return true; }
    bool TimedUpdate(float) override
    {
        // News is queued before the loss that came with it, so the listeners still hear of it
        // while the room exists. Steps queued here run in this same call.
        const RelayLink::Arrivals arrivals = _link.Update();
        for (const RelayNews& news : arrivals.News)
            Expect(news);
        if (arrivals.IsReportAnswered)
            _due.push_back([this] { Tell(&Listener::OnWebCallAnswer); });
        if (arrivals.Loss)
            _due.push_back(
                [this, cause = *arrivals.Loss, isFull = arrivals.IsServerFull] { Lose(cause, isFull); });
        // The link may still have requests to send after Disconnect, such as leaving a room. If
        // Connect was called meanwhile, the state is Connecting already and is not overwritten
        // here.
        if (_state == ClientState::Disconnecting && !_link.IsSending())
            _state = ClientState::Disconnected;

        // What the listeners cause is reported in the next frame.
        _reporting = std::exchange(_due, {});
        while (!_reporting.empty()) {
            // The step is moved out of the queue before it runs, because a listener may end the
            // connection, which clears the queue. Otherwise the running function would be
            // destroyed, and the pop would meet an empty queue.
            const std::function<void()> step = std::move(_reporting.front());
            _reporting.pop_front();
            engine::Guard(step);
        }
        return true;
    }

    engine::Subscription AddListener(Listener& listener) override
    {
        // The listener is held by reference, so it has to live as long as its subscription.
        return _listeners.Subscribe([&listener](const auto& call) { call(listener); });
    }

    HostingOption Hosting() const override { return _hosting; }
    void SetHosting(HostingOption hosting) override
    {
        if (std::exchange(_hosting, hosting) == hosting)
            return;
        // This goes straight to the link and not through Ask, because _hosting already has its new
        // value and Ask would answer for the new mode. It also has to come before EndConnection
        // closes the link.
        _link.Send({.Operation = RelayOperation::LeaveRoom});
        EndConnection();
        _state = ClientState::Disconnected;
    }

    void Connect(const std::string& gameVersion) override
    {
        // The version is stored first, since Open sends it. While a connection is being made Open
        // does nothing, so a second Connect then brings no second notice.
        _gameVersion = gameVersion;
        if (IsConnected())
            _due.push_back([this] { Tell(&Listener::OnConnectedToMaster); });
        else
            Reconnect();
    }
    void Reconnect() override { Open(RelayOperation::Connect); }
    void ReconnectAndRejoin() override { Open(RelayOperation::ConnectAndRejoin); }

    void Disconnect() override
    {
        const bool wasConnected = IsConnected() || _state == ClientState::Connecting;
        // There is nothing to end and nothing to report, but after a loss the room is still
        // remembered. Forgetting it means that a later ReconnectAndRejoin names no room.
        if (!wasConnected) {
            _knowsLastServer = false;
            _lostRoom.reset();
            return;
        }
        // The request to enter may still be carried out, so leaving is sent after it. A player who
        // is in the room already keeps his place.
        if (_state == ClientState::Joining)
            _link.Send({.Operation = RelayOperation::LeaveRoom});
        EndConnection();
        _state = ClientState::Disconnecting;
        // This is queued after EndConnection, which would have removed it.
        _due.push_back([this] { Tell(&Listener::OnDisconnected); });
    }

    ClientState State() const override { return _state; }
    bool KnowsLastServer() const override { return _knowsLastServer; }
    bool AreOthersAbout() const override { return !IsOffline() && _link.AreOthersAbout(); }
    const std::string& Region() const override { return _region; }
    const std::string& BestRegion() const override { return _bestRegion; }
    void ResetBestRegion() override { _bestRegion.clear(); }

    void CreateRoom(const RoomOptions& options, const RelayLobby& lobby) override
    {
        // Only offline is this room used. Its single player is local and the master client, so
        // that LocalPlayer finds him and he may change the room.
        const RelayRoom alone{.Name = "offline",
            .Lobby = lobby,
            .Properties = options.Properties,
            .Players = {{.ActorNumber = 1, .IsLocal = true, .IsMasterClient = true}}};
        Enter({.Operation = RelayOperation::CreateRoom,
                  .Lobby = AsSent(lobby),
                  .Properties = options.Properties,
                  .PublishesUserIds = options.PublishesUserIds},
            {.Kind = NewsKind::CreatedRoom, .Room = alone});
    }
    void JoinRandomRoom(const RelayLobby& lobby, const RoomFilter& filter) override
    {
        // Offline there are no rooms of others, so the client answers itself that none fits.
        Enter({.Operation = RelayOperation::JoinRandomRoom, .Lobby = AsSent(lobby), .Filter = filter},
            {.Kind = NewsKind::RandomJoinFailed, .Error = RoomError::NoRoomFits});
    }
    void JoinRoom(const std::string& name) override { EnterByName(RelayOperation::JoinRoom, name); }
    void RejoinRoom(const std::string& name) override { EnterByName(RelayOperation::RejoinRoom, name); }

    void LeaveRoom(LeaveMode mode) override
    {
        if (_state != ClientState::Joined)
            return;
        // Leaving stops further events and reports, which need Joined, and also a second
        // LeaveRoom. With IfAlone the relay may refuse, so online the player stays Joined until
        // the answer; offline he is alone in any case.
        if (mode != LeaveMode::IfAlone || IsOffline())
            _state = ClientState::Leaving;
        Ask({.Operation = RelayOperation::LeaveRoom, .Leaving = mode}, {.Kind = NewsKind::LeftRoom});
    }

    const std::optional<RelayRoom>& CurrentRoom() const override { return _room; }
    RelayPlayer LocalPlayer() const override
    {
        if (_room) {
            if (const auto own = std::ranges::find_if(_room->Players, &RelayPlayer::IsLocal);
                own != _room->Players.end())
                return *own;
        }
        // A copy is returned here and above, so it stays valid when the room is replaced.
        return {.IsLocal = true};
    }

    void SetRoomProperties(const RoomProperties& properties) override
    {
        if (!MayChangeRoom())
            return;
        // The change is made in a copy that serves as the offline answer. Online, _room stays as
        // it is until the relay reports the change, so in both cases the listeners hear of it
        // through Take.
        RelayRoom changed = *_room;
        changed.Properties.Merge({.Rating = properties.Rating, .Key = properties.Key});
        Ask({.Operation = RelayOperation::ChangeRoom, .Properties = properties},
            {.Kind = NewsKind::RoomChanged, .Room = changed});
    }

    void SetRoomAccess(bool isOpen, bool isVisible) override
    {
        if (!MayChangeRoom())
            return;
        // Unlike the properties, access changes here at once. TellDifferences does not compare it,
        // so no listener is told.
        _room->IsOpen = isOpen;
        _room->IsVisible = isVisible;
        SendInRoom({.Operation = RelayOperation::ChangeRoom, .IsOpen = isOpen, .IsVisible = isVisible});
    }

    void RaiseEvent(const RelayEventStruct& event) override
    {
        SendInRoom({.Operation = RelayOperation::RaiseEvent, .Event = event});
    }
    void Report(const match_flow::GameResult& result) override
    {
        SendInRoom({.Operation = RelayOperation::Report, .Report = result});
    }

    std::string TrafficStatistics() const override { return _link.Traffic(); }
    int RejectedPackets() const override { return _link.RejectedReplies(); }

private:
    bool IsOffline() const { return _hosting == HostingOption::OfflineMode; }
    bool MayChangeRoom() const { return _state == ClientState::Joined && IsMasterClient(); }

    void Open(RelayOperation operation)
    {
        // Disconnecting passes this check, so a new connection can be opened while the old one is
        // still sending its last requests.
        if (IsConnected() || _state == ClientState::Connecting)
            return;
        // Only a rejoin keeps the lost room. If room "A" was lost, ReconnectAndRejoin sends "A" as
        // the room, and Reconnect sends an empty name.
        if (operation == RelayOperation::Connect)
            _lostRoom.reset();
        _state = ClientState::Connecting;
        _knowsLastServer = true;
        if (IsOffline())
            return Expect({.Kind = NewsKind::Connected});
        _link.Open({.Operation = operation,
            .Rules = std::string(kRulesVersion),
            .GameVersion = _gameVersion,
            .AppId = Settings.AppId,
            .UserId = Settings.UserId,
            .Room = _lostRoom ? _lostRoom->Name : ""});
    }

    // Drops all that belongs to the present connection, including steps that this frame has not
    // reached yet. The state is left to the caller, which also has to queue any notice afterwards.
    void EndConnection()
    {
        _link.Close();
        // A Tell that is under way sees the new number and returns false, so its caller reports
        // nothing more of the old connection.
        ++_connection;
        _due.clear();
        _reporting.clear();
        _room = _lostRoom = std::nullopt;
        _knowsLastServer = _isInLobby = false;
    }

    // Offline, the client gives itself the answer.
    void Ask(RelayRequest request, const RelayNews& offlineAnswer)
    {
        // The answer is queued like one from the relay, so callers see the same order of events
        // offline and online.
        if (IsOffline())
            Expect(offlineAnswer);
        else
            _link.Send(std::move(request));
    }

    void Enter(RelayRequest request, const RelayNews& offlineAnswer)
    {
        if (!IsOnMaster())
            return;
        // The state changes at once and not with the answer, so a second attempt to create or join
        // in the same frame is ignored.
        _state = ClientState::Joining;
        Ask(std::move(request), offlineAnswer);
    }

    void EnterByName(RelayOperation operation, const std::string& name)
    {
        Enter({.Operation = operation, .Room = name},
            {.Kind = NewsKind::JoinFailed, .Error = RoomError::NoSuchRoom});
    }

    void SendInRoom(RelayRequest request)
    {
        if (_state == ClientState::Joined)
            _link.Send(std::move(request));
    }

    void Expect(const RelayNews& news)
    {
        // The news is copied into the step, since the original is gone when a later frame runs it.
        _due.push_back([this, news] { Take(news); });
    }

    // Returns whether the connection is still the same afterwards: a listener may have ended it.
    template <class... Parameters, class... Arguments>
    bool Tell(void (Listener::*callback)(Parameters...), const Arguments&... arguments)
    {
        // The number is compared and not the state, because a listener may disconnect and connect
        // again in one call. If it was 3 before, it is then 4, although the client is connecting
        // as it may have been before.
        const int connection = _connection;
        _listeners([&](Listener& listener) { (listener.*callback)(arguments...); });
        return connection == _connection;
    }

    void Take(const RelayNews& news)
    {
        switch (news.Kind) {
        case NewsKind::Connected:
            return ReachMaster();
        case NewsKind::CreatedRoom:
        case NewsKind::JoinedRoom:
            return ReachRoom(news);
        case NewsKind::RoomChanged:
            // The new room is in place before the listeners are called. The old one is a temporary
            // that lives until TellDifferences returns, and the new one is read from the news, so
            // both stay valid if a listener clears _room.
            if (_room)
                TellDifferences(*std::exchange(_room, news.Room), *news.Room);
            return;
        case NewsKind::LeftRoom:
            _room.reset();
            // The client is on the master before OnLeftRoom is told, so a listener can enter
            // another room from inside that call.
            _state = ClientState::ConnectedToMaster;
            if (Tell(&Listener::OnLeftRoom))
                ReachMaster();
            return;
        case NewsKind::CreateFailed:
            return Fail(&Listener::OnCreateRoomFailed, news);
        case NewsKind::RandomJoinFailed:
            return Fail(&Listener::OnRandomJoinFailed, news);
        case NewsKind::JoinFailed:
            return Fail(&Listener::OnJoinRoomFailed, news);
        case NewsKind::Event:
            return OnEvent(*news.Event);
        }
    }

    void ReachMaster()
    {
        // After OnLeftRoom a listener may already be joining another room. Only Connecting is
        // replaced, so that Joining is kept.
        if (_state == ClientState::Connecting)
            _state = ClientState::ConnectedToMaster;
        _lostRoom.reset();
        _bestRegion = _region;
        // The flag is set only if the connection has survived the first call and the setting is
        // on. As it stays set until a room is reached or the connection ends, OnJoinedLobby is not
        // repeated meanwhile.
        if (Tell(&Listener::OnConnectedToMaster) && Settings.AutoJoinLobby
            && !std::exchange(_isInLobby, true))
            Tell(&Listener::OnJoinedLobby);
    }

    void ReachRoom(const RelayNews& news)
    {
        // This holds a room only after a loss. It is taken out now, so that it is compared with
        // one room at most.
        const std::optional<RelayRoom> before = std::exchange(_lostRoom, std::nullopt);
        _room = news.Room;
        _state = ClientState::Joined;
        if (std::exchange(_isInLobby, false) && !Tell(&Listener::OnLeftLobby))
            return;
        if (news.Kind == NewsKind::CreatedRoom && !Tell(&Listener::OnCreatedRoom))
            return;
        // Only a return to the same room has differences to report. They follow OnJoinedRoom and
        // tell what happened while the connection was lost.
        if (Tell(&Listener::OnJoinedRoom) && before && before->Name == news.Room->Name)
            TellDifferences(*before, *news.Room);
    }

    void Fail(void (Listener::*callback)(RoomError, const std::string&), const RelayNews& news)
    {
        // The state goes back before the call, so a listener may try another room at once. A
        // failure reported after a rejoin can find the client on the master already.
        if (_state == ClientState::Joining)
            _state = ClientState::ConnectedToMaster;
        Tell(callback, news.Error, news.Message);
    }

    void TellDifferences(const RelayRoom& before, const RelayRoom& now)
    {
        // Nothing to tell counts as going on. From the first call that ends the connection, goesOn
        // stays false and the rest is skipped. If player 1, the master client, has left, player 2
        // is reported after him: first OnPlayerDisconnected for 1, then OnPlayerPropertiesChanged
        // for 2.
        bool goesOn = before.Properties == now.Properties || Tell(&Listener::OnRoomPropertiesChanged);
        for (const RelayPlayer& player : before.Players) {
            if (goesOn && !FindPlayer(now, player.ActorNumber))
                goesOn = Tell(&Listener::OnPlayerDisconnected, player);
        }
        for (const RelayPlayer& player : now.Players) {
            const RelayPlayer* const known = FindPlayer(before, player.ActorNumber);
            if (goesOn && !known)
                goesOn = Tell(&Listener::OnPlayerConnected, player);
            // An unknown player counts as active before, so a newcomer who is inactive is reported
            // twice: as connected and then as changed. One who is active is reported once.
            if (goesOn && player.IsInactive != (known && known->IsInactive))
                goesOn = Tell(&Listener::OnPlayerActivityChanged, player);
            if (goesOn && known && player.IsMasterClient != known->IsMasterClient)
                goesOn = Tell(&Listener::OnPlayerPropertiesChanged, player);
        }
    }

    void Lose(DisconnectCause cause, bool isServerFull)
    {
        // This is read before the state is overwritten, as it decides between the two notices
        // below.
        const bool wasConnecting = _state == ClientState::Connecting;
        // Without a current room the earlier lost one is kept, so a rejoin that fails to connect
        // can be tried again with the same name.
        if (_room)
            _lostRoom = std::exchange(_room, std::nullopt);
        _state = ClientState::Disconnected;
        _isInLobby = false;
        if (isServerFull)
            Tell(&Listener::OnMaxCcuReached);
        else
            Tell(wasConnecting ? &Listener::OnFailedToConnect : &Listener::OnConnectionFail, cause);
        Tell(&Listener::OnDisconnected);
    }

    RelayLink _link;
    engine::Event<const std::function<void(Listener&)>&> _listeners;
    std::deque<std::function<void()>> _due, _reporting; // in the next frame, and in this one
    HostingOption _hosting = HostingOption::BestRegion;
    ClientState _state = ClientState::Disconnected;
    int _connection = 0; // counts those that were ended on purpose
    // The first survives a loss and is cleared only by ending the connection or by Disconnect.
    bool _knowsLastServer = false, _isInLobby = false;
    std::optional<RelayRoom> _room;
    std::optional<RelayRoom> _lostRoom; // as it was when the connection was lost
    // _region changes only with the configuration. _bestRegion takes its value again each time the
    // master is reached.
    std::string _gameVersion, _region, _bestRegion;
};

}

std::unique_ptr<IRelayClient> MakeRelayClient(
    core::Service<net::IHttpTransport> transport, core::Service<net::IRemoteServices> remote)
{
    return std::make_unique<RelayClient>(transport, remote);
}

}
