/*
 * Carries a command from its check to its entry in the lazy batch. The first Execute only starts
 * the validation; ExecutionValidated sets the flag and calls Execute again, which then holds the
 * batch while Complete enters the command, runs its effect and fills in its data.
 */
#include "net/AbstractCommand.h"

#include "app/CoroutineStarter.h"
#include "core/Logger.h"
#include "net/BatchManager.h"

namespace net {
namespace {

// Keeps the command as long as its effects play.
engine::Routine Play(engine::Ref<AbstractCommand>, engine::Routine effects) { co_await std::move(effects); }

}

void AbstractCommand::Execute()
{
    if (!_validated) {
        ValidateExecution();
        return;
    }
    ExecutionBatch& batch = ServiceOf<IBatchManager>()->LazyBatch();
    // Each hold needs its release, so the path of an exception has one too.
    batch.Hold();
    try {
        Complete(batch);
    } catch (...) {
        batch.Release();
        throw;
    }
    batch.Release();
}

void AbstractCommand::ExecutionValidated()
{
    _validated = true;
    Execute();
}

// The entry comes before those of further commands that the effect executes.
void AbstractCommand::Complete(ExecutionBatch& batch)
{
    const engine::Ref<AbstractCommand> self(shared_from_this(), this);
    batch.AddBatchAction({self, _data});
    try {
        ExecuteCommand();
        ServiceOf<app::ICoroutineStarter>()->StartCoroutine(Play(self, PlayExecutionEffects()));
        _data->Add("command_name", CommandName());
        AddTransferData(*_data);
    } catch (...) {
        // A command whose effect threw must not be repeated by the server.
        batch.RemoveTarget(self);
        throw;
    }
    if (CommandCallback)
        CommandCallback(*this);
    // This executes the shared lazy batch, so commands that were waiting go along.
    if (_batchType == BatchType::Instant)
        batch.Execute();
}

void AbstractCommand::ActionFailed(const ExecutionBatchResult&)
{
    throw engine::Error("[Commands]Command '" + CommandName() + "' failed");
}

void HousekeepingCommand::ActionFailed(const ExecutionBatchResult&)
{
    core::Logger::Log("[Commands]Command '" + CommandName() + "' failed", core::LogLevel::Warning);
}

}
