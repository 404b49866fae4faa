#include "app/GetUserResponse.h"

#include "app/Settings.h"
#include "app/VOLoginRewardData.h"
#include "app/VORewardCalendarData.h"
#include "boosters/VOBooster.h"
#include "club/VOEmblemInfo.h"
#include "club/VOPlayer.h"
#include "club/VOTeam.h"
#include "club/VOUserLeagueInfo.h"
#include "economy/VOSpecialOffer.h"
#include "engine/base/Table.h"
#include "feedback/Entry.h"
#include "friends/VOFriendGiftSelection.h"
#include "match_flow/VOElo.h"
#include "park/VOEmployee.h"
#include "park/VOIncome.h"
#include "products/VOUserProduct.h"
#include "tasks/VOUserAchievementProgress.h"
#include "triggers/UnlockableFeature.h"

namespace app {

const engine::Table GetUserResponse::kTable = engine::Describe<GetUserResponse>("GetUserResponse",
    {
        {"_id", &GetUserResponse::Id},
        {"Role", &GetUserResponse::Role},
        {"server_time", &GetUserResponse::ServerTime},
        {"login", &GetUserResponse::Username},
        {"Balance", &GetUserResponse::Balance},
        {"Settings", &GetUserResponse::Settings},
        {"Warehouse", &GetUserResponse::Warehouse},
        {"Statistics", &GetUserResponse::Statistics},
        {"systemlog", &GetUserResponse::Systemlog},
        {"unlocked_objects", &GetUserResponse::UnlockedObjects},
        {"current_xp", &GetUserResponse::CurrentXp},
        {"current_level", &GetUserResponse::CurrentLevel},
        {"Tasks", &GetUserResponse::Tasks},
        {"task_limit", &GetUserResponse::TaskLimit},
        {"friend_buff_active_time", &GetUserResponse::FriendBuffActiveTime},
        {"max_friends", &GetUserResponse::MaxFriendSlots},
        {"known_tips", &GetUserResponse::KnownTips},
        {"special_offers", &GetUserResponse::SpecialOffers},
        {"random_seed", &GetUserResponse::RandomSeed},
        {"pending_friend_gifts", &GetUserResponse::PendingFriendGifts},
        {"achievement_progress", &GetUserResponse::AchievementProgress},
        {"calendar", &GetUserResponse::RewardCalendar},
        {"Boosters", &GetUserResponse::Boosters},
        {"tutorial_finished", &GetUserResponse::TutorialFinished},
        {"dialogues_finished", &GetUserResponse::FinishedDialogues},
        {"cutscenes_finished", &GetUserResponse::FinishedCutscenes},
        {"support_id", &GetUserResponse::SupportId},
        {"vel_level", &GetUserResponse::VelLevel},
        {"payment_id", &GetUserResponse::PaymentId},
        {"executed_triggers", &GetUserResponse::ExecutedTriggers},
        {"unlocked_payment_packages", &GetUserResponse::UnlockedPaymentPackages},
        {"players", &GetUserResponse::Players},
        {"teams", &GetUserResponse::Teams},
        {"income", &GetUserResponse::Income},
        {"match_stats", &GetUserResponse::MatchStatistics},
        {"league_info", &GetUserResponse::LeagueInfo},
        {"avatar", &GetUserResponse::Avatar},
        {"emblem", &GetUserResponse::Emblem},
        {"unlocked_colours", &GetUserResponse::UnlockedColours},
        {"unlocked_emblem_parts", &GetUserResponse::UnlockedEmblemParts},
        {"unlocked_avatar_parts", &GetUserResponse::UnlockedAvatarParts},
        {"player_limit", &GetUserResponse::PlayerLimit},
        {"login_reward", &GetUserResponse::LoginReward},
        {"hired_employees", &GetUserResponse::Employees},
    });

}
