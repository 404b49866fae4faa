#pragma once

#include "engine/base/Event.h"
#include "model/net/ExecuteBatchResponse.h"
#include "model/net/TransferData.h"

#include <functional>
#include <map>
#include <string>
#include <vector>

namespace world {
class GameEntity;
}

namespace net {

// Hears what the server made of a batch entry.
using Answer = std::function<void(const ExecutionBatchResult&)>;

struct ExecutionBatchEntry {
    TransferData Data;
    Answer ActionDone; // may be empty
    Answer ActionFailed; // Without one, a refusal ends the game.
    int CellX = 0, CellY = 0; // of the entity that it is about, if any; they are not sent
    // An entry with an action gathers what is done to several entities, and has no Data of its own.
    std::string Action{};
    std::vector<TransferData> DataInstances{};
    std::map<std::string, int> AssemblingData{}; // joins Data just before it is sent
    bool IsHint = false; // It is no loss when it cannot be sent.

    TransferData GetServerCallOutput() const; // Returns what is sent.
};

// Collects entries, and sends them when nothing else is on its way. Not while it is held: nobody could hear
// the answer then. More than the server takes at once goes as several batches, one after the other.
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
    void AddBatchActionForEntity(
        int cellX, int cellY, TransferData data, Answer done = {}, Answer failed = {});
    // Adds the data with its id to the waiting entry of that action. The first entity of an action makes that
    // entry, and only its handlers hear the result.
    void AddEntityToMultiBatchAction(const world::GameEntity& entity, const std::string& action,
        const std::string& id, TransferData data = {}, Answer done = {}, Answer failed = {});

    void Execute(); // While it is held or another batch is on its way, this takes effect afterwards.
    void Hold() { ++_holds; }
    void Release();

    // Hands each entry its result. A handler that fails ends it, and the batch stays on its way.
    void ProcessResult(const ExecuteBatchResponse& response);

    bool IsExecuting() const { return !_executingBatch.empty(); }
    bool IsIdle() const { return _queuedBatch.empty() && _executingBatch.empty(); }
    bool HasOnlyHints() const; // also when it is idle
    void DeInitialize(); // forgets all entries
    void Reset() { _executingBatch.clear(); } // forgets those that are on their way

private:
    std::vector<ExecutionBatchEntry> _queuedBatch;
    std::vector<ExecutionBatchEntry> _executingBatch; // sent and not yet answered
    int _holds = 0;
    bool _isWanted = false; // Execute was called when not all could be sent.
};

}
