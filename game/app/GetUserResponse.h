#pragma once

#include "core/EpochTime.h"
#include "core/MongoId.h"
#include "engine/base/Enum.h"

#include <cstdint>
#include <map>
#include <string>
#include <vector>

namespace app {

NAMED_ENUM(UserRole, User, Tester, Admin, Deleted, Editor, Banned_Role, Banned_By_Multi, Banned_By_Cheat,
    Insult, Banned_By_Payment)

// All that the server knows of the player. Services share the one record and change their parts of it in
// place.
struct GetUserResponse {
    core::MongoId Id;
    UserRole Role{};
    core::DateTime ServerTime; // when it answered
    std::string Username;
    std::map<std::string, int> Balance; // by currency
    std::map<std::string, float> Statistics;
    int64_t CurrentXp = 0;
    int CurrentLevel = 0;
    int TaskLimit = 0;
    core::EpochTime FriendBuffActiveTime;
    int MaxFriendSlots = 0;
    std::vector<std::string> KnownTips;
    int RandomSeed = 0; // of the random numbers that the server repeats
    bool TutorialFinished = false;
    std::vector<std::string> FinishedDialogues;
    std::vector<std::string> FinishedCutscenes;
    std::string SupportId;
    int VelLevel = 0;
    int64_t PaymentId = 0;
    std::vector<std::string> ExecutedTriggers;
    std::vector<std::string> UnlockedColours;
    std::vector<std::string> UnlockedEmblemParts;
    std::vector<std::string> UnlockedAvatarParts;
    int PlayerLimit = 0;

    static const engine::Table kTable;
};

}
