#pragma once

#include "engine/base/Event.h"
#include "engine/base/Ref.h"
#include "net/ExecuteBatchResponse.h"
#include "net/TransferData.h"

#include <string>
#include <vector>

namespace net {

// Hears what the server made of a batch entry.
class IExecutionBatchTarget {
public:
    virtual ~IExecutionBatchTarget() = default;
    virtual void ActionDone(const ExecutionBatchResult& result) = 0;
    virtual void ActionFailed(const ExecutionBatchResult& result) = 0;
};

struct ExecutionBatchEntry {
    engine::Ref<IExecutionBatchTarget> Target;
    engine::Ref<TransferData> Data; // as it is when the batch is sent
};

// Collects entries, and sends them when nothing else is on its way. Not while it is held: entries are being
// completed then, or nobody could hear the answer.
class ExecutionBatch {
public:
    explicit ExecutionBatch(std::string id)
        : Id(std::move(id))
    {
    }

    const std::string Id;
    // Sends the entries; others may listen too.
    engine::Event<const ExecutionBatch&, const std::vector<TransferData>&> ExecutionDelegate;

    void AddBatchAction(const ExecutionBatchEntry& entry) { _queuedBatch.push_back(entry); }
    void RemoveTarget(const engine::Ref<IExecutionBatchTarget>& target); // not if its entry was sent

    void Execute(); // while held: afterwards
    void Hold() { ++_holds; }
    void Release();

    // Hands each entry its result. A handler that fails ends it, and the batch stays on its way.
    void ProcessResult(const ExecuteBatchResponse& response);

    bool IsExecuting() const { return !_executingBatch.empty(); }
    bool IsIdle() const { return _queuedBatch.empty() && _executingBatch.empty(); }
    void DeInitialize(); // forgets all entries

private:
    std::vector<ExecutionBatchEntry> _queuedBatch;
    std::vector<ExecutionBatchEntry> _executingBatch; // sent and not yet answered
    int _holds = 0;
    bool _isWanted = false; // while held
};

}
