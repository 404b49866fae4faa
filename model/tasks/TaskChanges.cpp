#include "model/tasks/TaskChanges.h"

#include "engine/base/Text.h"
#include "model/Change.h"
#include "model/app/StatisticRules.h"

namespace tasks {
namespace {

using economy::PaymentFailure;

constexpr double kExtension = 8 * 60 * 60; // seconds

engine::Ref<VOTask> TaskOf(const model::Club& club, const core::MongoId& id)
{
    const engine::Ref<VOTask> task = FindTask(club, id);
    if (!task)
        throw engine::Error("the club has no such task");
    return task;
}

economy::Price GemsOf(const model::Club& club, const char* constant)
{
    return {economy::Currency::Premium, engine::ToInt64(club.Templates->Constant(constant))};
}

}

const engine::Table AcceptTaskCommand::kTable = model::DescribeChange<AcceptTaskCommand>("acceptTask",
    {{"task_instance_id", &AcceptTaskCommand::TaskId}, {"action_params", &AcceptTaskCommand::ActionParams}});

void AcceptTaskCommand::Apply(model::Club& club)
{
    const engine::Ref<VOTask> task = TaskOf(club, TaskId);
    if (!task->IsOffer())
        throw engine::Error("this task is no offer");
    if (!HasFreeTaskSlot(club))
        throw engine::Error("all slots for tasks are taken");
    StartTask(club, task, ActionParams);
}

const engine::Table DeclineTaskCommand::kTable = model::DescribeChange<DeclineTaskCommand>(
    "declineTask", {{"task_instance_id", &DeclineTaskCommand::TaskId}});

void DeclineTaskCommand::Apply(model::Club& club)
{
    const engine::Ref<VOTask> task = TaskOf(club, TaskId);
    if (!task->IsOffer() && !task->IsStarted())
        throw engine::Error("this task is over");
    EndTask(club, task, TaskState::Declined);
    club.Tell(TaskDeclinedMessage{{&club, task}});
}

const engine::Table RedeemTaskCommand::kTable = model::DescribeChange<RedeemTaskCommand>("redeemTask",
    {
        {"task_instance_id", &RedeemTaskCommand::TaskId},
        {"action_params", &RedeemTaskCommand::ActionParams},
        {"condition_params", &RedeemTaskCommand::ConditionParams},
    });

void RedeemTaskCommand::Apply(model::Club& club)
{
    const engine::Ref<VOTask> task = TaskOf(club, TaskId);
    if (!task->IsStarted() || !task->Finishable)
        throw engine::Error("this task has no reward to collect");
    EndTask(club, task, TaskState::Redeemed);
    club.Tell(TaskRedeemedMessage{{&club, task}});
    triggers::RunActions(club, task->RedeemInfo.Actions, ActionParams);
    ConditionParams.assign(task->Conditions.size(), {});
    app::IncrementStat(club,
        engine::ToLower(engine::NameOf(task->Provider)) + app::StatisticTypes::TYPE_PROVIDER_TASKS_FINISHED);
}

const engine::Table TaskFailedCommand::kTable = model::DescribeChange<TaskFailedCommand>(
    "failedTask", {{"task_instance_id", &TaskFailedCommand::TaskId}});

void TaskFailedCommand::Apply(model::Club& club)
{
    const engine::Ref<VOTask> task = TaskOf(club, TaskId);
    if (!task->HasExpired(club.Now))
        throw engine::Error("this task has not run out of time");
    EndTask(club, task, TaskState::Failed);
    club.Tell(TaskFailedMessage{{&club, task}});
}

const engine::Table SetTaskReadCommand::kTable =
    model::DescribeChange<SetTaskReadCommand>("setTaskRead", {{"task_id", &SetTaskReadCommand::TaskId}});

void SetTaskReadCommand::Apply(model::Club& club)
{
    if (const engine::Ref<VOTask> task = FindTask(club, TaskId))
        task->Read = true;
}

std::optional<economy::VOPrice> NextTaskSlotPrice(const model::Club& club)
{
    const int next = club.User->TaskLimit + 1;
    const std::string option = "task_limit_" + std::to_string(next) + "_price";
    if (next > engine::ToInt32(club.Templates->Constant("task_limit_max"))
        || !economy::HasBuyOption(club, option))
        return std::nullopt;
    return economy::GetBuyOption(club, option);
}

const engine::Table IncreaseTaskLimitRequest::kTable =
    model::DescribeChange<IncreaseTaskLimitRequest, economy::Paid>("increaseTaskLimit");

PaymentFailure IncreaseTaskLimitRequest::Check(const model::Club& club) const
{
    return NextTaskSlotPrice(club) ? PaymentFailure::None : PaymentFailure::Invalid;
}

economy::Price IncreaseTaskLimitRequest::Price(const model::Club& club) const
{
    return NextTaskSlotPrice(club).value();
}

void IncreaseTaskLimitRequest::Apply(model::Club& club) { ++club.User->TaskLimit; }

const engine::Table RerollTasksRequest::kTable =
    model::DescribeChange<RerollTasksRequest, economy::Paid>("rerollTasks");

economy::Price RerollTasksRequest::Price(const model::Club& club) const
{
    return GemsOf(club, "roll_new_task_price");
}

const engine::Table ExtendTimeRequest::kTable = model::DescribeChange<ExtendTimeRequest, economy::Paid>(
    "buyChallengeTime", {{"task_instance_id", &ExtendTimeRequest::TaskId}});

PaymentFailure ExtendTimeRequest::Check(const model::Club& club) const
{
    const engine::Ref<VOTask> task = FindTask(club, TaskId);
    const bool isRunning = task && task->RunsAgainstTheClock() && !task->HasExpired(club.Now);
    return isRunning ? PaymentFailure::None : PaymentFailure::Invalid;
}

economy::Price ExtendTimeRequest::Price(const model::Club& club) const
{
    return GemsOf(club, "challenge_extension_price");
}

void ExtendTimeRequest::Apply(model::Club& club)
{
    const engine::Ref<VOTask> task = TaskOf(club, TaskId);
    task->ChallengeExpirationTime.Add(kExtension);
    club.Tell(ChallengeExtendedMessage{{&club, task}});
}

const engine::Table CreateDailyTaskCommand::kTable = model::DescribeChange<CreateDailyTaskCommand>(
    "createDailyTask", {{"task_id", &CreateDailyTaskCommand::DailyTemplateId}});

}
