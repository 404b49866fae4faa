#pragma once

#include "core/Services.h"
#include "engine/scene/Routine.h"
#include "net/ExecutionBatch.h"

#include <functional>
#include <memory>
#include <string>

namespace net {

// A change of the player's state: made here at once, and repeated by the server. Each is built for one
// action:
//     engine::MakeRef<RaisePlayerStatCommand>(player, PlayerStat::Pace, 2)->Execute();
// A subclass says what it is called, what it changes here and what the server must know:
//     std::string CommandName() const override { return "raisePlayerStat"; }
//     void ExecuteCommand() override { _player->Stats[_stat] += _amount; }
//     void AddTransferData(TransferData& data) override { data.Add("player_id", _player->Id); ... }
class AbstractCommand : public IExecutionBatchTarget, public std::enable_shared_from_this<AbstractCommand> {
public:
    enum class BatchType { Instant, Lazy };

    void Execute();
    virtual std::string CommandName() const = 0; // the server's name of the action
    const net::TransferData& TransferData() const { return *_data; }

    std::function<void(AbstractCommand&)> CommandCallback; // told once the transfer data is complete

protected:
    explicit AbstractCommand(BatchType batchType = BatchType::Lazy)
        : _batchType(batchType)
    {
    }

    // A check that must pass first: calls ExecutionValidated, at once or later, or nothing ever happens.
    virtual void ValidateExecution() { ExecutionValidated(); }
    void ExecutionValidated();

    virtual void ExecuteCommand() = 0;
    virtual void AddTransferData(net::TransferData& data) = 0;
    virtual engine::Routine PlayExecutionEffects() { co_return; }

    void ActionDone(const ExecutionBatchResult&) override { }
    void ActionFailed(const ExecutionBatchResult& result) override; // ends the game

    // What the command's effect works with.
    template <class T>
    static core::Service<T> ServiceOf()
    {
        return core::ServiceLocator::Instance()->GetService<T>();
    }

private:
    void Complete(ExecutionBatch& batch);

    BatchType _batchType;
    engine::Ref<net::TransferData> _data = engine::MakeRef<net::TransferData>();
    bool _validated = false;
};

// One that the game can go on without: a refusal is logged.
class HousekeepingCommand : public AbstractCommand {
protected:
    using AbstractCommand::AbstractCommand;
    void ActionFailed(const ExecutionBatchResult& result) override;
};

}
