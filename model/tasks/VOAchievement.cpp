#include "model/tasks/VOAchievement.h"

#include "engine/base/Table.h"

namespace tasks {

const engine::Table VOAchievementLevel::kTable = engine::Describe<VOAchievementLevel>("VOAchievementLevel",
    {
        {"_id", &VOAchievementLevel::Id},
        {"conditions", &VOAchievementLevel::Conditions},
        {"actions", &VOAchievementLevel::Actions},
    });

const engine::Table VOAchievement::kTable = engine::Describe<VOAchievement>("VOAchievement",
    {
        {"_id", &VOAchievement::Id},
        {"achievement_levels", &VOAchievement::AchievementLevels},
        {"google_id", &VOAchievement::PlatformId},
        {"google_only", &VOAchievement::PlatformOnly},
        {"Category", &VOAchievement::Category},
    });

const VOAchievementLevel& VOAchievement::Level(int number) const
{
    return *AchievementLevels.at(static_cast<size_t>(number));
}

const engine::Table GetAchievementsResponse::kTable = engine::Describe<GetAchievementsResponse>(
    "GetAchievementsResponse", {{"Achievements", &GetAchievementsResponse::Achievements}});

}
