#include "model/app/GetUserResponse.h"

#include "engine/base/Table.h"
#include "model/app/Settings.h"
#include "model/app/VOLoginRewardData.h"
#include "model/app/VORewardCalendarData.h"
#include "model/boosters/VOBooster.h"
#include "model/club/VOEmblemInfo.h"
#include "model/club/VOPlayer.h"
#include "model/club/VOTeam.h"
#include "model/club/VOUserLeagueInfo.h"
#include "model/economy/PaymentChanges.h"
#include "model/economy/VOSpecialOffer.h"
#include "model/feedback/Entry.h"
#include "model/friends/VOFriendGiftSelection.h"
#include "model/match_flow/VOElo.h"
#include "model/park/VOEmployee.h"
#include "model/park/VOIncome.h"
#include "model/park/VOParkObject.h"
#include "model/products/VOUserProduct.h"
#include "model/tasks/VOTask.h"
#include "model/tasks/VOUserAchievementProgress.h"
#include "model/triggers/UnlockableFeature.h"

namespace app {

const engine::Table GetUserResponse::kTable = engine::Describe<GetUserResponse>("GetUserResponse",
    {
        {"_id", &GetUserResponse::Id},
        {"Role", &GetUserResponse::Role},
        {"server_time", &GetUserResponse::ServerTime},
        {"last_change", &GetUserResponse::LastChange},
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
        {"pending_payments", &GetUserResponse::PendingPayments},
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
        {"grounds", &GetUserResponse::Grounds},
        {"decorations", &GetUserResponse::Decorations},
    });

}
