#include "model/tasks/VOTask.h"

#include "engine/base/Table.h"

#include <algorithm>

namespace tasks {

const engine::Table VOAcceptTaskInfo::kTable = engine::Describe<VOAcceptTaskInfo>("VOAcceptTaskInfo",
    {{"actions", &VOAcceptTaskInfo::Actions}, {"dialogue_id", &VOAcceptTaskInfo::DialogueId}});

const engine::Table VORedeemTaskInfo::kTable = engine::Describe<VORedeemTaskInfo>("VORedeemTaskInfo",
    {{"actions", &VORedeemTaskInfo::Actions}, {"dialogue_id", &VORedeemTaskInfo::DialogueId}});

const engine::Table VOTask::kTable = engine::Describe<VOTask>("VOTask",
    {
        {"_id", &VOTask::Id},
        {"task_template_id", &VOTask::TaskTemplateId},
        {"daily_task_template_id", &VOTask::DailyTaskTemplateId},
        {"provider_id", &VOTask::Provider},
        {"State", &VOTask::State},
        {"Flags", &VOTask::Flags},
        {"accept_info", &VOTask::AcceptInfo},
        {"redeem_info", &VOTask::RedeemInfo},
        {"task_type", &VOTask::TaskType},
        {"expiration_time", &VOTask::ChallengeExpirationTime},
        {"Read", &VOTask::Read},
        {"Finishable", &VOTask::Finishable},
        {"Conditions", &VOTask::Conditions},
    });

bool VOTask::IsGenerated() const { return std::ranges::count(Flags, TaskFlag::Generated) > 0; }

bool VOTask::RunsAgainstTheClock() const
{
    return IsStarted() && IsChallenge() && ChallengeExpirationTime && !Finishable;
}

bool VOTask::HasExpired(const core::EpochTime& now) const
{
    return RunsAgainstTheClock() && now >= ChallengeExpirationTime;
}

const engine::Table TaskEntryData::kTable = engine::Describe<TaskEntryData>("TaskEntryData",
    {
        {"id", &TaskEntryData::Id},
        {"status", &TaskEntryData::State},
        {"template_id", &TaskEntryData::TemplateId},
    });

}
