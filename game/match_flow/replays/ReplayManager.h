#pragma once

#include "core/MessageBus.h"
#include "core/Services.h"
#include "model/match_flow/VOReplay.h"
#include "net/ZeJsonCall.h"

#include <functional>
#include <memory>
#include <vector>

namespace match_flow {

class IGameManager;

// The server's service "relay".
struct ReplayService : net::BaseService {
    explicit ReplayService(core::Service<net::IRemoteServices> remoting)
        : BaseService(remoting, "relay")
    {
    }

    net::ZeJsonCall<std::vector<engine::Ref<VOReplay>>> getReplayListForUser{*this, "getReplayListForUser"};
    // It takes the id of the match, and returns nothing unless that is a decided one of this club.
    net::ZeJsonCall<engine::Ref<VOReplay>> getReplayById{*this, "getReplayById"};
};

// Lists and fetches the club's stored online matches, and puts one on the pitch.
class IReplayManager : public core::IService {
public:
    using Callback = std::function<void(const engine::Ref<VOReplay>&)>;

    virtual void GetAllReplaysForUser() = 0; // The answer replaces ReplayList.
    virtual const std::vector<engine::Ref<VOReplay>>& ReplayList() const = 0; // newest first, without events
    // The callback is called once. It gets nothing when there is no such replay, after an error, or when a
    // later fetch takes this one's place.
    virtual void GetReplayById(const core::MongoId& replayId, Callback callback) = 0;

    virtual bool MayStartReplay() const = 0; // No match runs but a replay, and no search goes on.
    // Takes the place of an earlier replay. A record that cannot be played is reported.
    virtual void StartReplay(const VOReplay& replay) = 0;
};

std::unique_ptr<IReplayManager> MakeReplayManager(
    core::Service<core::IMessageBus>, core::Service<ReplayService>, core::Service<IGameManager>);

}
