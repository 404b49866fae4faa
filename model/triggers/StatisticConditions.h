#pragma once

#include "model/economy/Currency.h"
#include "model/match_flow/VOGameTemplate.h"
#include "model/tasks/TaskProvider.h"
#include "model/triggers/VOCondition.h"

#include <string>

// The conditions that read one statistic of the club.
namespace triggers {

// Their base. Unlike the others, these count from their registration unless the template says otherwise.
struct StatisticChangedCondition : VOCondition {
    StatisticChangedCondition() { CalcStartCount = true; }

    virtual std::string StatisticField() const = 0;
    int CalcProgress(const model::Club& club) const final;
    static const engine::Table kTable;
};

struct BoosterOpenedCondition : StatisticChangedCondition {
    std::string BoosterTemplateId; // Without one, every pack counts.

    std::string StatisticField() const override;
    static const engine::Table kTable;
};

struct ConvertProductCondition : StatisticChangedCondition {
    std::string ProductId;

    std::string StatisticField() const override;
    static const engine::Table kTable;
};

struct ProductCompletedCondition : StatisticChangedCondition {
    std::string ProductId;

    std::string StatisticField() const override;
    static const engine::Table kTable;
};

struct DaysPlayedCondition : StatisticChangedCondition {
    std::string StatisticField() const override;
    static const engine::Table kTable;
};

struct EmblemChangedCondition : StatisticChangedCondition {
    std::string StatisticField() const override;
    static const engine::Table kTable;
};

struct FriendHelpedCondition : StatisticChangedCondition {
    std::string StatisticField() const override;
    static const engine::Table kTable;
};

struct GoalsScoredCondition : StatisticChangedCondition {
    std::string StatisticField() const override;
    static const engine::Table kTable;
};

// It reads the goals of the last match.
struct GoalsScoredInSingleMatchCondition : StatisticChangedCondition {
    std::string StatisticField() const override;
    static const engine::Table kTable;
};

struct GoalsScoredPerDayCondition : StatisticChangedCondition {
    std::string StatisticField() const override;
    static const engine::Table kTable;
};

struct ItemSoldCondition : StatisticChangedCondition {
    std::string ObjectId;

    std::string StatisticField() const override;
    static const engine::Table kTable;
};

struct ItemUsedCondition : StatisticChangedCondition {
    std::string ItemId;

    std::string StatisticField() const override;
    static const engine::Table kTable;
};

struct LeaguePointsGainedCondition : StatisticChangedCondition {
    std::string StatisticField() const override;
    static const engine::Table kTable;
};

struct MatchesWonInStreakCondition : StatisticChangedCondition {
    std::string StatisticField() const override;
    static const engine::Table kTable;
};

struct MatchesInCategoryWonInStreakCondition : StatisticChangedCondition {
    match_flow::GameType GameType{};

    std::string StatisticField() const override;
    static const engine::Table kTable;
};

struct PlayerLevelUpCondition : StatisticChangedCondition {
    std::string StatisticField() const override;
    static const engine::Table kTable;
};

struct TeamAvatarChangedCondition : StatisticChangedCondition {
    std::string StatisticField() const override;
    static const engine::Table kTable;
};

struct TeamCompositionChangedCondition : StatisticChangedCondition {
    std::string StatisticField() const override;
    static const engine::Table kTable;
};

struct BalanceGainedInMatchCondition : StatisticChangedCondition {
    economy::Currency Currency{};
    std::string MatchTemplateId;

    std::string StatisticField() const override;
    static const engine::Table kTable;
};

struct DailyBalanceGainedInMatchCondition : StatisticChangedCondition {
    economy::Currency Currency{};

    std::string StatisticField() const override;
    static const engine::Table kTable;
};

struct TaskProviderTasksCompletedCondition : StatisticChangedCondition {
    tasks::TaskProvider Provider{};

    std::string StatisticField() const override;
    static const engine::Table kTable;
};

struct TasksFinishedByProviderCondition : StatisticChangedCondition {
    std::string ProviderId;

    std::string StatisticField() const override;
    static const engine::Table kTable;
};

}
