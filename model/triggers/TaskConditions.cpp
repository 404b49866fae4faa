#include "model/triggers/TaskConditions.h"

#include "engine/base/Table.h"
#include "model/Club.h"
#include "model/tasks/AchievementRules.h"
#include "model/tasks/TaskRules.h"

#include <algorithm>

namespace triggers {
namespace {

bool IsInState(const model::Club& club, const core::MongoId& templateId, tasks::TaskState state)
{
    const engine::Ref<tasks::VOTask> task = tasks::FindTaskByTemplate(club, templateId);
    return task && task->State == state;
}

float PercentOf(const model::Club& club, const VOCondition& condition)
{
    const int startCount = condition.CalcStartCount ? std::max(0, condition.StartCount) : 0;
    return static_cast<float>(condition.CalcProgress(club) - startCount)
        / static_cast<float>(condition.EffectiveTarget()) * 100;
}

}

const engine::Table TaskFinishedCondition::kTable = engine::Describe<TaskFinishedCondition, VOCondition>(
    "TaskFinishedCondition", {{"task_template_id", &TaskFinishedCondition::TaskTemplateId}});

int TaskFinishedCondition::CalcProgress(const model::Club& club) const
{
    return IsInState(club, TaskTemplateId, tasks::TaskState::Redeemed);
}

const engine::Table TaskFailedCondition::kTable = engine::Describe<TaskFailedCondition, VOCondition>(
    "TaskFailedCondition", {{"task_template_id", &TaskFailedCondition::TaskTemplateId}});

int TaskFailedCondition::CalcProgress(const model::Club& club) const
{
    return IsInState(club, TaskTemplateId, tasks::TaskState::Failed);
}

const engine::Table AchievementLevelCompletedCondition::kTable =
    engine::Describe<AchievementLevelCompletedCondition, VOCondition>("AchievementLevelCompletedCondition",
        {{"achievement_id", &AchievementLevelCompletedCondition::AchievementId}});

int AchievementLevelCompletedCondition::CalcProgress(const model::Club& club) const
{
    const auto achievement = tasks::FindAchievement(club, AchievementId);
    return achievement ? tasks::FinishedLevels(club, *achievement) - 1 : 0;
}

const engine::Table AchievementNearCompletionCondition::kTable =
    engine::Describe<AchievementNearCompletionCondition, VOCondition>("AchievementNearCompletionCondition",
        {{"percent_done", &AchievementNearCompletionCondition::PercentDone}});

int AchievementNearCompletionCondition::CalcProgress(const model::Club& club) const
{
    return std::ranges::any_of(club.Templates->Achievements->Achievements, [&](const auto& achievement) {
        if (tasks::FinishedLevels(club, *achievement) == achievement->LevelCount())
            return false;
        const engine::Ref<VOCondition> condition = tasks::CurrentCondition(club, *achievement);
        return condition && PercentOf(club, *condition) >= PercentDone;
    });
}

}
