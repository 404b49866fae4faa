#pragma once

#include "core/MessageBus.h"
#include "core/Services.h"
#include "engine/base/Enum.h"
#include "engine/base/Ref.h"
#include "model/core/MongoId.h"
#include "net/ServerRegion.h"

#include <functional>
#include <memory>
#include <string>

namespace match_flow {
struct VOGameTemplate;
}

namespace online {

class IRelayClient;

// The seven states of online play. Only in the idle one do the grounds' clocks run.
NAMED_ENUM(
    ConnectionState, Idle, Matchmaking, LeagueMatchmaking, CustomMatchmaking, Ingame, AfterGame, Offline)

// The one way to the relay. It hands whatever the relay's client reports to the active state, and switches
// that state. See docs/online.md.
class IRelayConnectionManager : public core::IService, public net::IServerRegion {
public:
    // The callback runs once, at the next connection, unless the connection is given up before.
    virtual void ConnectService(std::function<void()> finishedCallback = {}) = 0;
    virtual void DisconnectService() = 0; // Leaves the room for good, and becomes idle.

    // Both connect if need be, and begin when the server has answered all changes of the club.
    virtual void StartMatchmaking(const engine::Ref<match_flow::VOGameTemplate>& searchTemplate) = 0;
    // For a rematch. The master creates a room that is reserved for the other.
    virtual void StartCustomGameMatchmaking(const engine::Ref<match_flow::VOGameTemplate>& searchTemplate,
        const core::MongoId& opponentUserId, bool isMasterClient) = 0;

    // Matches against the computer and replays run in the offline mode, in which nothing is sent.
    virtual bool IsOfflineMode() const = 0;
    virtual void SetOfflineMode(bool enable) = 0;

    virtual void LockCurrentRoom() = 0; // Only the master client closes and hides it.
    // Connects once to learn the region anew, and disconnects again.
    virtual void ResetBestRegion(std::function<void()> finishedCallback = {}) = 0;

    virtual ConnectionState ActiveState() const = 0;
    // Returns the name of the match's room, also while the connection is lost. Outside a match it is empty.
    virtual const std::string& MatchRoom() const = 0;
};

std::unique_ptr<IRelayConnectionManager> MakeRelayConnectionManager(
    core::Service<core::IMessageBus>, core::Service<IRelayClient>);

}
