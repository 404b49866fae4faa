#include "model/triggers/StatisticConditions.h"

#include "engine/base/Table.h"
#include "engine/base/Text.h"
#include "model/app/StatisticRules.h"

namespace triggers {
namespace {

using Types = app::StatisticTypes;

template <class Enum>
std::string Lower(Enum value)
{
    return engine::ToLower(engine::NameOf(value));
}

}

const engine::Table StatisticChangedCondition::kTable =
    engine::Describe<StatisticChangedCondition, VOCondition>("StatisticChangedCondition");

int StatisticChangedCondition::CalcProgress(const model::Club& club) const
{
    return engine::ToInt32(app::GetStatValue(club, StatisticField()));
}

const engine::Table BoosterOpenedCondition::kTable =
    engine::Describe<BoosterOpenedCondition, StatisticChangedCondition>(
        "BoosterOpenedCondition", {{"booster_template", &BoosterOpenedCondition::BoosterTemplateId}});

std::string BoosterOpenedCondition::StatisticField() const
{
    return Types::TYPE_BOOSTER_OPENED + (BoosterTemplateId.empty() ? "" : "_" + BoosterTemplateId);
}

const engine::Table ConvertProductCondition::kTable =
    engine::Describe<ConvertProductCondition, StatisticChangedCondition>(
        "ConvertProductCondition", {{"product_id", &ConvertProductCondition::ProductId}});

std::string ConvertProductCondition::StatisticField() const
{
    return Types::getProductConvertedField(ProductId);
}

const engine::Table ProductCompletedCondition::kTable =
    engine::Describe<ProductCompletedCondition, StatisticChangedCondition>(
        "ProductCompletedCondition", {{"product_id", &ProductCompletedCondition::ProductId}});

std::string ProductCompletedCondition::StatisticField() const
{
    return Types::getProductConvertedField(ProductId);
}

const engine::Table DaysPlayedCondition::kTable =
    engine::Describe<DaysPlayedCondition, StatisticChangedCondition>("DaysPlayedCondition");

std::string DaysPlayedCondition::StatisticField() const { return Types::TYPE_DAYS_PLAYED; }

const engine::Table EmblemChangedCondition::kTable =
    engine::Describe<EmblemChangedCondition, StatisticChangedCondition>("EmblemChangedCondition");

std::string EmblemChangedCondition::StatisticField() const { return Types::TYPE_EMBLEM_CHANGED; }

const engine::Table FriendHelpedCondition::kTable =
    engine::Describe<FriendHelpedCondition, StatisticChangedCondition>("FriendHelpedCondition");

std::string FriendHelpedCondition::StatisticField() const { return Types::TYPE_FRIENDS_HELPED; }

const engine::Table GoalsScoredCondition::kTable =
    engine::Describe<GoalsScoredCondition, StatisticChangedCondition>("GoalsScoredCondition");

std::string GoalsScoredCondition::StatisticField() const { return Types::TYPE_GOALS_SCORED; }

const engine::Table GoalsScoredInSingleMatchCondition::kTable =
    engine::Describe<GoalsScoredInSingleMatchCondition, StatisticChangedCondition>(
        "GoalsScoredInSingleMatchCondition");

std::string GoalsScoredInSingleMatchCondition::StatisticField() const
{
    return std::string(Types::TYPE_GOALS_SCORED) + Types::TYPE_SINGLE_MATCH;
}

const engine::Table GoalsScoredPerDayCondition::kTable =
    engine::Describe<GoalsScoredPerDayCondition, StatisticChangedCondition>("GoalsScoredPerDayCondition");

std::string GoalsScoredPerDayCondition::StatisticField() const
{
    return std::string(Types::TYPE_GOALS_SCORED) + Types::TYPE_DAILY;
}

const engine::Table ItemSoldCondition::kTable =
    engine::Describe<ItemSoldCondition, StatisticChangedCondition>(
        "ItemSoldCondition", {{"object_id", &ItemSoldCondition::ObjectId}});

std::string ItemSoldCondition::StatisticField() const { return ObjectId + Types::TYPE_PRODUCTS_SOLD; }

const engine::Table ItemUsedCondition::kTable =
    engine::Describe<ItemUsedCondition, StatisticChangedCondition>(
        "ItemUsedCondition", {{"item_id", &ItemUsedCondition::ItemId}});

std::string ItemUsedCondition::StatisticField() const { return ItemId + Types::TYPE_USED; }

const engine::Table LeaguePointsGainedCondition::kTable =
    engine::Describe<LeaguePointsGainedCondition, StatisticChangedCondition>("LeaguePointsGainedCondition");

std::string LeaguePointsGainedCondition::StatisticField() const { return Types::TYPE_LEAGUE_POINTS_GAINED; }

const engine::Table MatchesWonInStreakCondition::kTable =
    engine::Describe<MatchesWonInStreakCondition, StatisticChangedCondition>("MatchesWonInStreakCondition");

std::string MatchesWonInStreakCondition::StatisticField() const
{
    return std::string(Types::TYPE_MATCHES_WON) + Types::TYPE_STREAK;
}

const engine::Table MatchesInCategoryWonInStreakCondition::kTable =
    engine::Describe<MatchesInCategoryWonInStreakCondition, StatisticChangedCondition>(
        "MatchesInCategoryWonInStreakCondition",
        {{"game_type", &MatchesInCategoryWonInStreakCondition::GameType}});

std::string MatchesInCategoryWonInStreakCondition::StatisticField() const
{
    return Types::TYPE_MATCHES_WON + ("_" + Lower(GameType)) + "_" + Types::TYPE_STREAK;
}

const engine::Table PlayerLevelUpCondition::kTable =
    engine::Describe<PlayerLevelUpCondition, StatisticChangedCondition>("PlayerLevelUpCondition");

std::string PlayerLevelUpCondition::StatisticField() const { return Types::TYPE_PLAYER_LEVEL_UP; }

const engine::Table TeamAvatarChangedCondition::kTable =
    engine::Describe<TeamAvatarChangedCondition, StatisticChangedCondition>("TeamAvatarChangedCondition");

std::string TeamAvatarChangedCondition::StatisticField() const { return Types::TYPE_TEAM_AVATAR_CHANGED; }

const engine::Table TeamCompositionChangedCondition::kTable =
    engine::Describe<TeamCompositionChangedCondition, StatisticChangedCondition>(
        "TeamCompositionChangedCondition");

std::string TeamCompositionChangedCondition::StatisticField() const { return Types::TYPE_TEAM_CHANGED; }

const engine::Table BalanceGainedInMatchCondition::kTable =
    engine::Describe<BalanceGainedInMatchCondition, StatisticChangedCondition>(
        "BalanceGainedInMatchCondition",
        {{"currency", &BalanceGainedInMatchCondition::Currency},
            {"match_template_id", &BalanceGainedInMatchCondition::MatchTemplateId}});

std::string BalanceGainedInMatchCondition::StatisticField() const
{
    return MatchTemplateId + "_" + Lower(Currency) + Types::TYPE_GAINED;
}

const engine::Table DailyBalanceGainedInMatchCondition::kTable =
    engine::Describe<DailyBalanceGainedInMatchCondition, StatisticChangedCondition>(
        "DailyBalanceGainedInMatchCondition", {{"currency", &DailyBalanceGainedInMatchCondition::Currency}});

std::string DailyBalanceGainedInMatchCondition::StatisticField() const
{
    return Lower(Currency) + Types::TYPE_GAINED + Types::TYPE_DAILY;
}

const engine::Table TaskProviderTasksCompletedCondition::kTable =
    engine::Describe<TaskProviderTasksCompletedCondition, StatisticChangedCondition>(
        "TaskProviderTasksCompletedCondition",
        {{"provider", &TaskProviderTasksCompletedCondition::Provider}});

std::string TaskProviderTasksCompletedCondition::StatisticField() const
{
    return Lower(Provider) + Types::TYPE_PROVIDER_TASKS_FINISHED;
}

const engine::Table TasksFinishedByProviderCondition::kTable =
    engine::Describe<TasksFinishedByProviderCondition, StatisticChangedCondition>(
        "TasksFinishedByProviderCondition", {{"provider_id", &TasksFinishedByProviderCondition::ProviderId}});

std::string TasksFinishedByProviderCondition::StatisticField() const
{
    return ProviderId + Types::TYPE_PROVIDER_TASKS_FINISHED;
}

}
