#include "model/match_flow/VOGameReward.h"
#include "model/net/WebMessagePostData.h"
#include "server/Method.h"

namespace server {
namespace {

// The results of the club's matches that nobody has collected yet, the oldest first.
const Method kGetPendingGameResults("game.getPendingGameResults", Method::Repeated::Anew, [](Call& call) {
    std::vector<engine::Ref<match_flow::VOGameReward>> results = call.LoadClub().Results;
    std::erase_if(results, [](const auto& result) { return result->IsCollected; });
    return net::JsonOf(results);
});

}
}
