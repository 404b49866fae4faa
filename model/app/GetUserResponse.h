#pragma once

#include "engine/base/Enum.h"
#include "model/core/EpochTime.h"
#include "model/core/MongoId.h"
#include "model/economy/Balance.h"

#include <cstdint>
#include <map>
#include <string>
#include <vector>

namespace boosters {
struct VOBooster;
}
namespace club {
struct VOAvatar;
struct VOEmblemInfo;
struct VOPlayer;
struct VOTeam;
struct VOUserLeagueInfo;
}
namespace economy {
struct VOPaymentPackage;
struct VOSpecialOffer;
struct VOUserPayment;
}
namespace feedback {
struct Entry;
}
namespace friends {
struct VOFriendGiftSelection;
}
namespace match_flow {
struct VOElo;
}
namespace park {
struct VODecoration;
struct VOEmployee;
struct VOGround;
struct VOIncome;
}
namespace products {
struct VOUserProduct;
}
namespace tasks {
struct VOTask;
struct VOUserAchievementProgress;
}
namespace triggers {
enum class UnlockableFeature : int;
}

namespace app {

struct Settings;
struct VOLoginRewardData;
struct VORewardCalendarData;

NAMED_ENUM(UserRole, User, Tester, Admin, Deleted, Editor, Banned_Role, Banned_By_Multi, Banned_By_Cheat,
    Insult, Banned_By_Payment)

// All that the server knows of the player. Services and screens share the one record and read it; only
// changes (model/Change.h) write to it.
struct GetUserResponse {
    core::MongoId Id;
    UserRole Role{};
    core::DateTime ServerTime; // when it answered
    core::EpochTime LastChange; // the newest when the server answered; no later change is dated before it
    std::string Username;
    economy::Balance Balance;
    engine::Ref<app::Settings> Settings;
    std::vector<engine::Ref<products::VOUserProduct>> Warehouse;
    std::map<std::string, float> Statistics;
    std::vector<engine::Ref<feedback::Entry>> Systemlog; // the oldest first
    std::vector<triggers::UnlockableFeature> UnlockedObjects;
    int64_t CurrentXp = 0;
    int CurrentLevel = 0;
    std::vector<engine::Ref<tasks::VOTask>> Tasks; // the oldest first
    int TaskLimit = 0; // of the tasks that the player may have started at a time
    core::EpochTime FriendBuffActiveTime;
    int MaxFriendSlots = 0;
    std::vector<std::string> KnownTips;
    std::vector<engine::Ref<economy::VOSpecialOffer>> SpecialOffers;
    int RandomSeed = 0; // of the random numbers that the server repeats
    std::vector<engine::Ref<friends::VOFriendGiftSelection>> PendingFriendGifts;
    std::vector<engine::Ref<tasks::VOUserAchievementProgress>> AchievementProgress;
    engine::Ref<VORewardCalendarData> RewardCalendar;
    std::vector<engine::Ref<boosters::VOBooster>> Boosters;
    bool TutorialFinished = false;
    std::vector<std::string> FinishedDialogues;
    std::vector<std::string> FinishedCutscenes;
    std::string SupportId;
    int VelLevel = 0;
    int64_t PaymentId = 0;
    std::vector<std::string> ExecutedTriggers;
    std::vector<engine::Ref<economy::VOPaymentPackage>> UnlockedPaymentPackages;
    std::vector<engine::Ref<economy::VOUserPayment>> PendingPayments;
    std::vector<engine::Ref<club::VOPlayer>> Players;
    std::vector<engine::Ref<club::VOTeam>> Teams; // the first one plays
    engine::Ref<park::VOIncome> Income;
    std::map<std::string, engine::Ref<match_flow::VOElo>> MatchStatistics; // by match template
    engine::Ref<club::VOUserLeagueInfo> LeagueInfo;
    engine::Ref<club::VOAvatar> Avatar; // the kit
    engine::Ref<club::VOEmblemInfo> Emblem;
    std::vector<std::string> UnlockedColours;
    std::vector<std::string> UnlockedEmblemParts;
    std::vector<std::string> UnlockedAvatarParts;
    int PlayerLimit = 0;
    engine::Ref<VOLoginRewardData> LoginReward; // none when nothing waits
    std::vector<engine::Ref<park::VOEmployee>> Employees;
    std::vector<engine::Ref<park::VOGround>> Grounds; // the tiles that it has laid
    std::vector<engine::Ref<park::VODecoration>> Decorations;

    static const engine::Table kTable;
};

}
