#include "model/triggers/TriggerRules.h"

#include "engine/base/Json.h"
#include "model/Change.h"

#include <algorithm>

namespace triggers {

const engine::Table VOTrigger::kTable = engine::Describe<VOTrigger>("VOTrigger",
    {
        {"_id", &VOTrigger::Id},
        {"actions", &VOTrigger::Actions},
        {"conditions", &VOTrigger::Conditions},
        {"repeating", &VOTrigger::Repeating},
        {"Blocked", &VOTrigger::Blocked},
    });

std::string VOTrigger::ToString() const { return engine::ToJson(*this); }

engine::Ref<VOTrigger> FindTrigger(const model::Club& club, const core::MongoId& id)
{
    return core::FindById(club.Templates->Triggers, id);
}

bool IsWaiting(const model::Club& club, const core::MongoId& id)
{
    return FindTrigger(club, id) && std::ranges::count(club.User->ExecutedTriggers, id.Value()) == 0;
}

bool MayFire(const model::Club& club, const VOTrigger& trigger)
{
    return !trigger.Blocked && !trigger.Conditions.empty() && IsWaiting(club, trigger.Id)
        && std::ranges::all_of(trigger.Conditions,
            [&](const auto& condition) { return !condition || condition->MayBeFulfilled(club); });
}

void RemoveTrigger(model::Club& club, const core::MongoId& id)
{
    if (!IsWaiting(club, id))
        return;
    club.User->ExecutedTriggers.push_back(id.Value());
    club.Tell(TriggerRemovedMessage{&club, id});
}

const engine::Table SetTriggerExecutedCommand::kTable =
    model::DescribeChange<SetTriggerExecutedCommand>("setTriggerExecuted",
        {
            {"trigger_id", &SetTriggerExecutedCommand::TriggerId},
            {"action_params", &SetTriggerExecutedCommand::ActionParams},
            {"condition_params", &SetTriggerExecutedCommand::ConditionParams},
        });

void SetTriggerExecutedCommand::Apply(model::Club& club)
{
    const engine::Ref<VOTrigger> trigger = FindTrigger(club, TriggerId);
    if (!trigger || !MayFire(club, *trigger))
        throw engine::Error("this trigger cannot fire now");
    RunActions(club, trigger->Actions, ActionParams);
    ConditionParams.assign(trigger->Conditions.size(), {});
    if (!trigger->Repeating)
        RemoveTrigger(club, TriggerId);
    club.Tell(TriggerExecutedMessage{&club, trigger});
}

const engine::Table ExecuteActionCommand::kTable =
    model::DescribeChange<ExecuteActionCommand>("executeAction",
        {{"action", &ExecuteActionCommand::Action}, {"client_params", &ExecuteActionCommand::ClientParams}});

const engine::Table RemoveTriggerCommand::kTable = model::DescribeChange<RemoveTriggerCommand>(
    "removeTrigger", {{"trigger_id", &RemoveTriggerCommand::TriggerId}});

void RemoveTriggerCommand::Apply(model::Club& club) { RemoveTrigger(club, TriggerId); }

}
