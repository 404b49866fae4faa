#include "net/ExecutionBatch.h"

#include "engine/base/Errors.h"
#include "engine/base/Json.h"
#include "engine/base/Log.h"
#include "model/net/RequestLimits.h"
#include "world/GameEntity.h"

#include <algorithm>
#include <fmt/format.h>

namespace net {
namespace {

std::string CommandOf(const ExecutionBatchEntry& entry)
{
    return entry.Action.empty() ? entry.Data.Get<std::string>("command_name") : entry.Action;
}

// Returns how many of the first entries go into one request; at least one does.
size_t CountFitting(const std::vector<ExecutionBatchEntry>& entries)
{
    size_t count = 0, bytes = 0;
    while (count < entries.size() && count < kLongestBatch) {
        bytes += engine::ToJson(entries[count].GetServerCallOutput()).size();
        if (count > 0 && bytes > kLargestRequest / 2)
            break;
        ++count;
    }
    return count;
}

}

TransferData ExecutionBatchEntry::GetServerCallOutput() const
{
    if (Action.empty())
        return Data;
    TransferData output;
    output.Add("action", Action);
    output.Add("instances", DataInstances);
    return output;
}

void ExecutionBatch::AddBatchActionForEntity(
    int cellX, int cellY, TransferData data, Answer done, Answer failed)
{
    AddBatchAction({std::move(data), std::move(done), std::move(failed), cellX, cellY});
}

void ExecutionBatch::AddEntityToMultiBatchAction(const world::GameEntity& entity, const std::string& action,
    const std::string& id, TransferData data, Answer done, Answer failed)
{
    if (action.empty())
        throw engine::ArgumentError("an entry about several entities needs an action");
    data.Add("id", id);
    const auto waiting = std::ranges::find(_queuedBatch, action, &ExecutionBatchEntry::Action);
    if (waiting != _queuedBatch.end()) {
        waiting->DataInstances.push_back(std::move(data));
        return;
    }
    const world::Cell cell = entity.Spatial->Cell();
    AddBatchAction({{}, std::move(done), std::move(failed), cell.X(), cell.Y(), action, {std::move(data)}});
}

void ExecutionBatch::Execute()
{
    if (_queuedBatch.empty())
        return;
    _isWanted = _holds > 0 || IsExecuting();
    if (_isWanted)
        return;
    for (ExecutionBatchEntry& entry : _queuedBatch) {
        for (const auto& [key, value] : entry.AssemblingData)
            entry.Data.Add(key, value);
    }
    const auto rest = _queuedBatch.begin() + static_cast<ptrdiff_t>(CountFitting(_queuedBatch));
    _executingBatch.assign(_queuedBatch.begin(), rest);
    _queuedBatch.erase(_queuedBatch.begin(), rest);
    _isWanted = !_queuedBatch.empty();
    std::vector<TransferData> data;
    for (const ExecutionBatchEntry& entry : _executingBatch)
        data.push_back(entry.GetServerCallOutput());
    ExecutionDelegate(*this, data);
}

void ExecutionBatch::Release()
{
    if (--_holds == 0 && _isWanted)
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
            if (const Answer& answer = result.success ? executed[i].ActionDone : executed[i].ActionFailed)
                answer(result);
            else if (!result.success)
                throw engine::Error("[Commands]Command '" + CommandOf(executed[i]) + "' failed");
        } catch (const engine::NullReference&) {
            engine::LogCurrentException(); // the game goes on, so the others must hear and be sent
        }
    }
    _executingBatch.clear();
    if (_isWanted)
        Execute();
}

bool ExecutionBatch::HasOnlyHints() const
{
    return std::ranges::all_of(_queuedBatch, &ExecutionBatchEntry::IsHint)
        && std::ranges::all_of(_executingBatch, &ExecutionBatchEntry::IsHint);
}

void ExecutionBatch::DeInitialize()
{
    _isWanted = false;
    _queuedBatch.clear();
    _executingBatch.clear();
}

}
