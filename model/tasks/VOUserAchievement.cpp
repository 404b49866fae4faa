#include "model/tasks/VOUserAchievement.h"

#include "engine/base/Table.h"

namespace tasks {

const engine::Table VOUserAchievement::kTable = engine::Describe<VOUserAchievement>("VOUserAchievement",
    {
        {"_id", &VOUserAchievement::Id},
        {"Finished", &VOUserAchievement::Finished},
        {"achievement_id", &VOUserAchievement::AchievementTemplateId},
        {"Template", &VOUserAchievement::Template},
        {"Task", &VOUserAchievement::Task},
    });

const engine::Table VOAchievementRewards::kTable =
    engine::Describe<VOAchievementRewards>("VOAchievementRewards",
        {{"balance_gain", &VOAchievementRewards::BalanceGain},
            {"balance_premium_gain", &VOAchievementRewards::BalancePremiumGain}});

const engine::Table EvaluateUserAchievementResponse::kTable =
    engine::Describe<EvaluateUserAchievementResponse>("EvaluateUserAchievementResponse",
        {
            {"user_achievement_id", &EvaluateUserAchievementResponse::UserAchievementId},
            {"achievement_done", &EvaluateUserAchievementResponse::AchievementDone},
            {"Error", &EvaluateUserAchievementResponse::Error},
            {"progress", &EvaluateUserAchievementResponse::RealProgress},
            {"achievement_rewards", &EvaluateUserAchievementResponse::Rewards},
        });

const engine::Table UserAchievementData::kTable = engine::Describe<UserAchievementData>("UserAchievementData",
    {
        {"user_achievement", &UserAchievementData::UserAchievement},
        {"was_finished", &UserAchievementData::WasFinished},
        {"achievement_done", &UserAchievementData::AchievementDone},
        {"Error", &UserAchievementData::Error},
        {"Progress", &UserAchievementData::Progress},
        {"achievement_rewards", &UserAchievementData::Rewards},
    });

}
