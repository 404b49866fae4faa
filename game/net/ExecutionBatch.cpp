#include "net/ExecutionBatch.h"

#include "engine/base/Errors.h"
#include "engine/base/Log.h"

#include <fmt/format.h>

namespace net {

void ExecutionBatch::RemoveTarget(const engine::Ref<IExecutionBatchTarget>& target)
{
    std::erase_if(_queuedBatch, [&](const ExecutionBatchEntry& entry) { return entry.Target == target; });
}

void ExecutionBatch::Execute()
{
    if (_holds > 0) {
        _isWanted = true;
        return;
    }
    if (IsExecuting() || _queuedBatch.empty())
        return;
    _executingBatch.swap(_queuedBatch);
    std::vector<TransferData> data;
    for (const ExecutionBatchEntry& entry : _executingBatch)
        data.push_back(*entry.Data);
    ExecutionDelegate(*this, data);
}

void ExecutionBatch::Release()
{
    if (--_holds == 0 && std::exchange(_isWanted, false))
        Execute();
}

void ExecutionBatch::ProcessResult(const ExecuteBatchResponse& response)
{
    if (response.batch_id != Id)
        throw engine::Error(fmt::format("the server answered the batch {}, not {}", response.batch_id, Id));
    const std::vector<ExecutionBatchEntry> executed = _executingBatch;
    if (response.batch.size() != executed.size())
        throw engine::Error(
            fmt::format("the server answered {} of {} commands", response.batch.size(), executed.size()));
    for (size_t i = 0; i < executed.size(); ++i) {
        const ExecutionBatchResult& result = response.batch[i];
        try {
            if (result.success)
                executed[i].Target->ActionDone(result);
            else
                executed[i].Target->ActionFailed(result);
        } catch (const engine::NullReference&) {
            engine::LogCurrentException(); // the game goes on, so the others must hear and be sent
        }
    }
    _executingBatch.clear();
}

void ExecutionBatch::DeInitialize()
{
    _queuedBatch.clear();
    _executingBatch.clear();
}

}
