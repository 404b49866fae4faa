#pragma once

#include "model/core/Message.h"
#include "model/tasks/VOAchievement.h"

namespace model {
struct Club;
}

namespace tasks {

// A level is finished, and its rewards are booked.
struct AchievementLevelFinishedMessage : core::MessageBase {
    core::MongoId AchievementId;
    int Level;
};

// Returns an empty Ref for an unknown id, and for a template without levels.
engine::Ref<VOAchievement> FindAchievement(const model::Club& club, const core::MongoId& id);
// Returns how many cups of it the club has. That is also the number of the level that it works on.
int FinishedLevels(const model::Club& club, const VOAchievement& achievement);
// Returns whether there is a next level, and the record fulfils all its conditions.
bool IsNextLevelEarned(const model::Club& club, const VOAchievement& achievement);
// Returns the first condition of the level that the club works on, or of the last one when all are finished.
// It is empty for a level without conditions.
engine::Ref<triggers::VOCondition> CurrentCondition(
    const model::Club& club, const VOAchievement& achievement);

// Pays the next level of an achievement and writes it into the record.
struct AchievementFinishedCommand {
    core::MongoId AchievementId;
    triggers::ActionParams ActionParams;
    std::vector<net::TransferData> ConditionParams; // One for each condition; no kind puts anything into it.
    int Level = 0;

    void Apply(model::Club& club);
    static const engine::Table kTable;
};

// It alters nothing. Its answer tells the game that the server has the level before it, so that the platform
// may hear of it.
struct ProgressMobilePlatformAchievementCommand {
    core::MongoId AchievementId;

    void Apply(model::Club&) { }
    static const engine::Table kTable;
};

}
