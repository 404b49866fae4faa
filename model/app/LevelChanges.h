#pragma once

#include "model/core/Message.h"
#include "model/core/MongoId.h"
#include "model/triggers/VOAction.h"

#include <cstdint>
#include <vector>

namespace app {

// One level of the club.
struct VOLevelTemplate {
    core::MongoId Id;
    int Level = 0;
    int64_t NeededXp = 0; // in total, counted from the first level
    triggers::Actions Actions; // the rewards for reaching it

    static const engine::Table kTable;
};

// Where the club stands between two levels.
struct UserLevel {
    int Level = 0;
    int64_t Xp = 0;
    int64_t CurrentLevelXp = 0;
    int64_t NextLevelXp = 0; // At the highest level it equals CurrentLevelXp.
    bool MaxLevelReached = false;
};

struct XpChanged : core::MessageBase {
    UserLevel LevelInfo;
    int64_t OldXp = 0, NewXp = 0; // Nobody fills them: LevelInfo has the experience.
};

// The club has another level, which may be several above the old one. Their rewards are in the record.
struct LevelUp : core::MessageBase {
    UserLevel NewLevel;
    int OldLevel;
};

// Both return an empty template when there is none.
engine::Ref<VOLevelTemplate> GetLevelTemplateByLevel(const model::Club& club, int level);
engine::Ref<VOLevelTemplate> GetLevelTemplateByXp(const model::Club& club, int64_t xp);

UserLevel LevelOf(const model::Club& club);
bool IsLevelUpDue(const model::Club& club);

// Adds experience. The level follows in a LevelUpCommand, which the game makes when it hears of it.
void GrantXp(model::Club& club, int amount);

// Takes the club to the level that its experience has earned and runs the rewards of each level on the way.
struct LevelUpCommand {
    int Level = 0; // The server computes this and the experience itself.
    int64_t ClientXp = 0;
    std::vector<core::MongoId> GiftSelectionIds; // always empty
    std::vector<triggers::ActionParams> ActionParams; // one list for each level

    void Apply(model::Club& club);
    static const engine::Table kTable;
};

}
