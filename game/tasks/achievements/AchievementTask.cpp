#include "tasks/achievements/AchievementTask.h"

#include "core/Localization.h"
#include "triggers/ConditionDisplay.h"

#include <utility>

namespace tasks {
namespace {

using core::Loca;

constexpr int kLastCup = 4;

}

AchievementTask::AchievementTask(engine::Ref<const VOAchievement> achievement, int finishedLevels)
    : _template(std::move(achievement))
    , _finishedLevels(finishedLevels)
{
    for (const engine::Ref<VOAchievementLevel>& level : _template->AchievementLevels) {
        std::vector<ConditionRef>& conditions = _conditionsByLevel.emplace_back();
        for (const engine::Ref<triggers::VOCondition>& condition : level->Conditions)
            conditions.push_back(engine::MakeRef<triggers::Condition>(condition));
    }
    ActivateConditions();
}

const std::vector<AchievementTask::ConditionRef>& AchievementTask::ConditionsByLevel(int level) const
{
    return _conditionsByLevel.at(static_cast<size_t>(level));
}

AchievementTask::ConditionRef AchievementTask::FirstCondition(int level) const
{
    const std::vector<ConditionRef>& conditions = ConditionsByLevel(level);
    return conditions.empty() ? nullptr : conditions.front();
}

std::string AchievementTask::GetTitleForAchievmentLevel(int level) const
{
    const std::string stem = "achievement_" + _template->Id.Value(), number = std::to_string(level);
    if (const std::string own = stem + "_" + number + "_title"; Loca::Exists(own))
        return Loca::Get(own);
    return Loca::Get(stem + "_title") + "-" + Loca::Get("achievement_level_name_" + number);
}

std::string AchievementTask::GetCurrentTaskIcon() const
{
    const ConditionRef condition = FirstCondition(NextAchievementLevel());
    return condition ? triggers::DisplayOf(condition->Template()).Icon : "";
}

void AchievementTask::Progress(int finishedLevels)
{
    if (std::exchange(_finishedLevels, finishedLevels) != finishedLevels)
        ActivateConditions();
}

void AchievementTask::ActivateConditions()
{
    for (int level = 0; level < _template->LevelCount(); ++level) {
        for (const ConditionRef& condition : ConditionsByLevel(level)) {
            if (level < _finishedLevels)
                condition->StopAtTarget();
            else
                condition->Register();
        }
    }
}

void AchievementTask::Deactivate()
{
    for (const std::vector<ConditionRef>& conditions : _conditionsByLevel) {
        for (const ConditionRef& condition : conditions)
            condition->DeRegister();
    }
}

std::string AchievementLevelData::CupIcon() const
{
    return "achievement_level_" + std::to_string(std::min(Level, kLastCup));
}

}
