#include "model/tasks/AchievementRules.h"

#include "model/Change.h"
#include "model/tasks/TaskRules.h"
#include "model/tasks/VOUserAchievementProgress.h"

#include <algorithm>

namespace tasks {

engine::Ref<VOAchievement> FindAchievement(const model::Club& club, const core::MongoId& id)
{
    const auto achievement = core::FindById(club.Templates->Achievements->Achievements, id);
    return achievement && achievement->LevelCount() > 0 ? achievement : nullptr;
}

int FinishedLevels(const model::Club& club, const VOAchievement& achievement)
{
    const auto progress = core::FindById(club.User->AchievementProgress, achievement.Id);
    return progress ? std::clamp(progress->Level, -1, achievement.LevelCount() - 1) + 1 : 0;
}

bool IsNextLevelEarned(const model::Club& club, const VOAchievement& achievement)
{
    const int next = FinishedLevels(club, achievement);
    if (next == achievement.LevelCount())
        return false;
    const Conditions& conditions = achievement.Level(next).Conditions;
    return !conditions.empty() && AllHold(club, conditions);
}

engine::Ref<triggers::VOCondition> CurrentCondition(const model::Club& club, const VOAchievement& achievement)
{
    const int current = std::min(FinishedLevels(club, achievement), achievement.LevelCount() - 1);
    const Conditions& conditions = achievement.Level(current).Conditions;
    return conditions.empty() ? nullptr : conditions.front();
}

const engine::Table AchievementFinishedCommand::kTable =
    model::DescribeChange<AchievementFinishedCommand>("finishUserAchievement",
        {
            {"achievement_id", &AchievementFinishedCommand::AchievementId},
            {"action_params", &AchievementFinishedCommand::ActionParams},
            {"condition_params", &AchievementFinishedCommand::ConditionParams},
            {"level", &AchievementFinishedCommand::Level},
        });

void AchievementFinishedCommand::Apply(model::Club& club)
{
    const engine::Ref<VOAchievement> achievement = FindAchievement(club, AchievementId);
    if (!achievement)
        throw engine::Error("there is no such achievement");
    if (Level != FinishedLevels(club, *achievement) || !IsNextLevelEarned(club, *achievement))
        throw engine::Error("this level of the achievement is not due");

    auto& records = club.User->AchievementProgress;
    if (const auto progress = core::FindById(records, AchievementId))
        progress->Level = Level;
    else
        records.push_back(
            engine::MakeRef<VOUserAchievementProgress>(VOUserAchievementProgress{AchievementId, Level}));
    club.Tell(AchievementLevelFinishedMessage{&club, AchievementId, Level});
    triggers::RunActions(club, achievement->Level(Level).Actions, ActionParams);
    ConditionParams.assign(achievement->Level(Level).Conditions.size(), {});
}

const engine::Table ProgressMobilePlatformAchievementCommand::kTable =
    model::DescribeChange<ProgressMobilePlatformAchievementCommand>("progressMobilePlatformAchievement",
        {{"id", &ProgressMobilePlatformAchievementCommand::AchievementId}});

}
