#pragma once

#include "core/Services.h"
#include "engine/base/Event.h"
#include "model/online/RelayProtocol.h"

#include <memory>
#include <optional>
#include <string>

namespace net {
class IHttpTransport;
class IRemoteServices;
}

namespace online {

// Offline needs no server: a room is made on this machine, nobody joins it, and events go nowhere.
NAMED_ENUM(HostingOption, BestRegion, OfflineMode)

NAMED_ENUM(ClientState, Disconnected, Connecting, ConnectedToMaster, Joining, Joined, Leaving, Disconnecting)

// No connection could be made; a request failed or was late; the relay does not know this peer any more.
NAMED_ENUM(DisconnectCause, ExceptionOnConnect = 1023, ClientTimeout = 1040, ServerTimeout = 1041)

struct RelaySettings {
    std::string AppId; // The configuration's "relay/appid", until somebody sets another.
    std::string UserId; // It is sent, but the relay takes the club from the session.
    bool AutoJoinLobby = false; // Outside a room the client counts as being in the default lobby.
};

struct RoomOptions {
    RoomProperties Properties; // Outside the default lobby it needs a template.
    bool PublishesUserIds = false;
};

// Hears what happens to the connection. The client's state and room are up to date when it is called.
class IRelayListener {
public:
    virtual ~IRelayListener() = default;

    virtual void OnConnectedToMaster() { } // also after OnLeftRoom
    // OnDisconnected follows each of these three.
    virtual void OnFailedToConnect(DisconnectCause) { }
    virtual void OnConnectionFail(DisconnectCause) { }
    virtual void OnMaxCcuReached() { } // The server has too many concurrent users.
    virtual void OnDisconnected() { }

    virtual void OnJoinedLobby() { }
    virtual void OnLeftLobby() { }
    virtual void OnCreatedRoom() { } // OnJoinedRoom follows.
    // After a rejoin, what has happened to the other player meanwhile follows, and then the last notice.
    virtual void OnJoinedRoom() { }
    virtual void OnLeftRoom() { } // also when the relay has removed this player
    virtual void OnRoomPropertiesChanged() { }
    // Each of these three may have the errors OtherRules and MayNotPlay.
    virtual void OnCreateRoomFailed(RoomError, const std::string& /*message*/) { }
    virtual void OnRandomJoinFailed(RoomError, const std::string& /*message*/) { }
    virtual void OnJoinRoomFailed(RoomError, const std::string& /*message*/) { }

    virtual void OnPlayerConnected(const RelayPlayer&) { }
    virtual void OnPlayerDisconnected(const RelayPlayer&) { } // for good
    virtual void OnPlayerActivityChanged(const RelayPlayer&) { }
    virtual void OnPlayerPropertiesChanged(const RelayPlayer&) { } // He has become the master client.

    // The server has answered a report, the one call that is meant for it and not for the room. The answer
    // carries nothing: the result follows as a notice.
    virtual void OnWebCallAnswer() { }
};

// The game's end of the relay (docs/online.md). Operations return at once and are carried out in their order.
// Listeners and OnEvent are called once a frame on the game's thread, never from inside an operation, and
// also while the time scale is 0. An operation that needs a connection or a room does nothing without one.
class IRelayClient : public core::IService {
public:
    RelaySettings Settings;
    // The other player's events and the relay's notices, in one order with the listeners' calls.
    engine::Event<const RelayEventStruct&> OnEvent;
    [[nodiscard]] virtual engine::Subscription AddListener(IRelayListener& listener) = 0;

    virtual HostingOption Hosting() const = 0;
    // A change leaves the room for good and ends the connection at once, without a word to the listeners.
    virtual void SetHosting(HostingOption hosting) = 0;

    // During a disconnect it is carried out afterwards. While connected it reports the connection again.
    virtual void Connect(const std::string& gameVersion) = 0;
    virtual void Reconnect() = 0; // The relay removes the club from any room in which it still has it.
    // Returns to the room in which the relay has this club, with OnJoinedRoom alone. Without such a room it
    // reports OnConnectedToMaster, and then OnJoinRoomFailed if the client was in one.
    virtual void ReconnectAndRejoin() = 0;
    // What was asked for before is still sent, but only OnDisconnected is reported from now on. A player who
    // has not left his room stays in it as an inactive one, but not in one that he was just about to enter.
    virtual void Disconnect() = 0;

    virtual ClientState State() const = 0;
    bool IsConnected() const
    {
        return State() >= ClientState::ConnectedToMaster && State() <= ClientState::Leaving;
    }
    bool IsConnectedAndReady() const { return IsOnMaster() || State() == ClientState::Joined; }
    bool IsOnMaster() const { return State() == ClientState::ConnectedToMaster; }
    virtual bool KnowsLastServer() const = 0; // from Connect until Disconnect
    // Returns whether another club has made a request in the last two minutes. It is known once connected.
    virtual bool AreOthersAbout() const = 0;

    // There is one region: "local" on the player's own server, otherwise the host of its address.
    virtual const std::string& Region() const = 0;
    virtual const std::string&
    BestRegion() const = 0; // the same, but empty from a reset to the next connection
    virtual void ResetBestRegion() = 0;

    virtual void CreateRoom(const RoomOptions& options, const RelayLobby& lobby) = 0;
    virtual void JoinRandomRoom(const RelayLobby& lobby, const RoomFilter& filter = {}) = 0;
    virtual void JoinRoom(const std::string& name) = 0;
    virtual void RejoinRoom(const std::string& name) = 0; // as the inactive player who has a place there
    // With IfAlone the state stays Joined until the relay agrees; otherwise OnPlayerConnected comes.
    virtual void LeaveRoom(LeaveMode mode = LeaveMode::ForGood) = 0;

    virtual const std::optional<RelayRoom>& CurrentRoom() const = 0; // none while the connection is lost
    virtual RelayPlayer LocalPlayer() const = 0; // Outside a room his actor number is 0.
    bool IsMasterClient() const { return LocalPlayer().IsMasterClient; }
    // Only the master client changes a room. Properties that are not set stay as they are, and so do the
    // template and the reservation.
    virtual void SetRoomProperties(const RoomProperties& properties) = 0;
    virtual void SetRoomAccess(bool isOpen, bool isVisible) = 0;

    // The relay removes a player whose ids do not count up from 1 in each room, or who sends a new event
    // before his last one is acknowledged. Repeating that one, and acknowledging twice, do no harm.
    virtual void RaiseEvent(const RelayEventStruct& event) = 0;
    virtual void Report(const match_flow::GameResult& result) = 0; // Only the first of a match counts.

    virtual std::string TrafficStatistics() const = 0;
    virtual int RejectedPackets() const = 0; // replies that could not be read
};

std::unique_ptr<IRelayClient> MakeRelayClient(
    core::Service<net::IHttpTransport>, core::Service<net::IRemoteServices>);

}
