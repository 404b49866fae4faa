#pragma once

#include "core/MessageBus.h"
#include "core/Services.h"
#include "model/match_flow/ResultChanges.h"
#include "model/match_flow/VOGame.h"
#include "net/ZeJsonCall.h"

#include <memory>
#include <vector>

namespace economy {
class IPaymentManager;
}
namespace match {
class Game;
}
namespace net {
class IChanges;
}

namespace match_flow {

// The server's service "game".
struct GameService : net::BaseService {
    explicit GameService(core::Service<net::IRemoteServices> remoting)
        : BaseService(remoting, "game")
    {
    }

    net::ZeJsonCall<std::vector<engine::Ref<VOGameReward>>> getPendingGameResults{
        *this, "getPendingGameResults"};
    // It takes the name of the room and the region, and returns nothing when the room has no match.
    net::ZeJsonCall<engine::Ref<VOGame>> getGameForUser{*this, "getGameForUser"};
    // Nobody sends this: the game invents the computer's clubs itself.
    net::ZeJsonCall<engine::Ref<VOGame>> getOfflineGameForUser{*this, "getOfflineGameForUser"};
};

// Takes over at the final whistle: it opens the result window, reports the match and collects its result.
// A report lies on the disk until the server has it, and a result lies with the server until it is collected.
// So a reward comes exactly once, whenever the game is killed.
class IGameRewardManager : public core::IService {
public:
    // Fetches the waiting results and collects them. GameRewardsGrantedMessage tells of each.
    virtual void CheckGameResults() = 0;
    // Reports a match against the computer. Its result is collected when the server has it.
    virtual void Report(const CreateOfflineGameResultCommand& report) = 0;
};

CreateOfflineGameResultCommand ReportOf(const match::Game& game); // of a match that has ended

std::unique_ptr<IGameRewardManager> MakeGameRewardManager(core::Service<core::IMessageBus>,
    core::Service<net::IChanges>, core::Service<GameService>, core::Service<economy::IPaymentManager>);

}
