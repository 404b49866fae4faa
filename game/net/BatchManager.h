#pragma once

#include "core/MessageBus.h"
#include "core/Services.h"
#include "engine/scene/Routine.h"
#include "net/ExecutionBatch.h"
#include "net/ZeJsonCall.h"

#include <memory>

namespace net {

// The server's service "commands".
struct BatchService : BaseService {
    explicit BatchService(core::Service<IRemoteServices> remoting)
        : BaseService(remoting, "commands")
    {
    }
    ZeJsonCall<ExecuteBatchResponse> executeBatch{*this, "executeBatch"}; // entries, id of the batch
};

// Sends the commands that were executed: together, every 15 seconds, and at once when it matters. Ends the
// game when the server does not understand them.
class IBatchManager : public core::IService {
public:
    virtual ExecutionBatch& LazyBatch() = 0;
    virtual void ExecuteLazyBatchNow() = 0;
    bool BatchIsCurrentlyExecuting() { return LazyBatch().IsExecuting(); }

    // Before the program ends: sends everything and waits for the answers, three seconds at the most.
    virtual engine::Routine SaveBeforeQuit() = 0;
    // Returns whether commands wait, are on their way, or were dropped when the services stopped. Hints do
    // not count.
    virtual bool HasUnsentChanges() const = 0;
};

std::unique_ptr<IBatchManager> MakeBatchManager(
    core::Service<core::IMessageBus>, core::Service<BatchService>);

}
