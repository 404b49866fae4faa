#pragma once

#include "core/MessageBus.h"
#include "model/Change.h"
#include "model/Club.h"
#include "model/net/ExecuteBatchResponse.h"

#include <functional>
#include <memory>

namespace net {

class IBatchManager;
class ITemplateManager;

// The player's club, and the only way to change it: a change is applied at once, then services and screens
// hear what happened, and the server repeats it.
//     _changes->Make(club::SellPlayerCommand{.Id = player->Id});
class IChanges : public core::IService {
public:
    enum class Send { WithTheOthers, Now };
    using Answer = std::function<void(const ExecutionBatchResult&)>;
    // A Hint notes what the player was shown, or asks for news. He is not told when one is lost.
    enum class Kind { Change, Hint };

    // Returns the club with the present time. Its record is empty until the login has brought it.
    virtual const model::Club& Club() = 0;

    // Returns the change as it was made, with the ids of what it created. Throws what is impossible; then
    // nothing has changed and nothing is sent. `done` or `refused` hears what the server made of it. Without
    // `refused` a refusal ends the game, and so it does when the change has drawn random numbers, because the
    // next ones would differ from the server's.
    template <class C>
    C Make(C change, Send send = Send::WithTheOthers, Answer done = {}, Answer refused = {},
        Kind kind = Kind::Change)
    {
        const auto apply = [&](model::Club& club) {
            model::Make(change, club);
            return engine::ToJson(change);
        };
        Apply(C::kTable.Name, apply, send, std::move(done), std::move(refused), kind);
        return change;
    }

    // Takes over what the server has done by itself and told unasked. Nothing is sent.
    virtual void Adopt(const std::function<void(model::Club&)>& news) = 0;

private:
    // The function applies the change and returns its fields as JSON.
    virtual void Apply(const char* name, const std::function<std::string(model::Club&)>& apply, Send send,
        Answer done, Answer refused, Kind kind) = 0;
};

// For `refused` of a change that the game can go on without: the refusal is only logged.
void LogRefusal(const ExecutionBatchResult& result);

std::unique_ptr<IChanges> MakeChanges(
    core::Service<core::IMessageBus>, core::Service<IBatchManager>, core::Service<ITemplateManager>);

}
