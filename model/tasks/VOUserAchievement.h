#pragma once

#include "model/tasks/VOAchievement.h"

// The records of a server that evaluates achievements itself and pays them in money. Ours repeats the change
// "finishUserAchievement" instead, so no call returns them.
namespace tasks {

struct VOUserAchievement {
    core::MongoId Id;
    core::DateTime Finished; // It is empty until then.
    core::MongoId AchievementTemplateId;
    engine::Ref<VOAchievement> Template;
    engine::Ref<VOTask> Task;

    bool IsFinished() const { return static_cast<bool>(Finished); }

    static const engine::Table kTable;
};

struct VOAchievementRewards {
    int BalanceGain = 0;
    int BalancePremiumGain = 0;

    static const engine::Table kTable;
};

struct EvaluateUserAchievementResponse {
    std::string UserAchievementId;
    bool AchievementDone = false;
    bool Error = false;
    int RealProgress = 0;
    engine::Ref<VOAchievementRewards> Rewards;

    static const engine::Table kTable;
};

struct UserAchievementData {
    engine::Ref<VOUserAchievement> UserAchievement;
    bool WasFinished = false;
    bool AchievementDone = false;
    bool Error = false;
    float Progress = 0;
    engine::Ref<VOAchievementRewards> Rewards;

    static const engine::Table kTable;
};

using GetUserAchievementsResponse = std::vector<engine::Ref<UserAchievementData>>;

}
