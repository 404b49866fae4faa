#pragma once

#include "model/tasks/VOTask.h"

#include <string>
#include <vector>

namespace tasks {

NAMED_ENUM(AchievementCategory, Products, Quest, Misc)

// One cup of an achievement. Its title is a text of the localisation.
struct VOAchievementLevel {
    core::MongoId Id;
    tasks::Conditions Conditions; // Without any it is never finished.
    triggers::Actions Actions;

    static const engine::Table kTable;
};

struct VOAchievement {
    core::MongoId Id;
    std::vector<engine::Ref<VOAchievementLevel>> AchievementLevels; // The index is the level's number.
    std::string PlatformId; // With one, it is mirrored to the platform.
    bool PlatformOnly = false; // The window does not list it.
    AchievementCategory Category{};

    int LevelCount() const { return static_cast<int>(AchievementLevels.size()); }
    const VOAchievementLevel& Level(int number) const;

    static const engine::Table kTable;
};

struct GetAchievementsResponse {
    std::vector<engine::Ref<VOAchievement>> Achievements;

    static const engine::Table kTable;
};

}
