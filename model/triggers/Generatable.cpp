#include "model/triggers/Generatable.h"

#include "engine/base/ComputedField.h"
#include "engine/base/Json.h"
#include "model/club/VOPlayer.h"
#include "model/economy/Currency.h"
#include "model/match_flow/VOGameTemplate.h"
#include "model/products/VOProductTemplate.h"

namespace triggers {
namespace {

const engine::Table* ClassById(const engine::JsonValue& json, const engine::Table& base)
{
    const std::string name(json["_id"].AsText());
    const engine::Table* const table = engine::Table::Find(name);
    if (!table || !table->DerivesFrom(base))
        throw engine::Error(name + " is not implemented");
    return table;
}

template <class Base>
const char* IdOf(const Base& record)
{
    return engine::Table::Find(typeid(record))->Name;
}

// The base of those whose target is drawn from a range.
struct RangedCondition : VOGeneratableCondition {
    int MinAmount = 0;
    int MaxAmount = 0;
    static const engine::Table kTable;
};
const engine::Table RangedCondition::kTable =
    engine::Describe<RangedCondition, VOGeneratableCondition>("RangedCondition",
        {{"min_amount", &RangedCondition::MinAmount}, {"max_amount", &RangedCondition::MaxAmount}});

struct AchievementLevelCompletedConditionGenerated : VOGeneratableCondition {
    const char* GenerateType() const override { return "AchievementLevelCompletedCondition"; }
    static const engine::Table kTable;
};
const engine::Table AchievementLevelCompletedConditionGenerated::kTable =
    engine::Describe<AchievementLevelCompletedConditionGenerated, VOGeneratableCondition>(
        "AchievementLevelCompletedConditionGenerated");

struct AllMatchesPlayedConditionGenerated : RangedCondition {
    const char* GenerateType() const override { return "AllMatchesPlayedCondition"; }
    static const engine::Table kTable;
};
const engine::Table AllMatchesPlayedConditionGenerated::kTable =
    engine::Describe<AllMatchesPlayedConditionGenerated, RangedCondition>(
        "AllMatchesPlayedConditionGenerated");

struct BalanceGainedInMatchConditionGenerated : RangedCondition {
    economy::Currency Currency{};
    std::string MatchTemplateId;
    const char* GenerateType() const override { return "BalanceGainedInMatchCondition"; }
    static const engine::Table kTable;
};
const engine::Table BalanceGainedInMatchConditionGenerated::kTable =
    engine::Describe<BalanceGainedInMatchConditionGenerated, RangedCondition>(
        "BalanceGainedInMatchConditionGenerated",
        {{"currency", &BalanceGainedInMatchConditionGenerated::Currency},
            {"match_template_id", &BalanceGainedInMatchConditionGenerated::MatchTemplateId}});

struct BoosterOpenedConditionGenerated : RangedCondition {
    std::string BoosterTemplateId;
    const char* GenerateType() const override { return "BoosterOpenedCondition"; }
    static const engine::Table kTable;
};
const engine::Table BoosterOpenedConditionGenerated::kTable =
    engine::Describe<BoosterOpenedConditionGenerated, RangedCondition>("BoosterOpenedConditionGenerated",
        {{"booster_template", &BoosterOpenedConditionGenerated::BoosterTemplateId}});

struct DaysPlayedConditionGenerated : RangedCondition {
    const char* GenerateType() const override { return "DaysPlayedCondition"; }
    static const engine::Table kTable;
};
const engine::Table DaysPlayedConditionGenerated::kTable =
    engine::Describe<DaysPlayedConditionGenerated, RangedCondition>("DaysPlayedConditionGenerated");

struct FriendHelpedConditionGenerated : RangedCondition {
    const char* GenerateType() const override { return "FriendHelpedCondition"; }
    static const engine::Table kTable;
};
const engine::Table FriendHelpedConditionGenerated::kTable =
    engine::Describe<FriendHelpedConditionGenerated, RangedCondition>("FriendHelpedConditionGenerated");

struct GoalsScoredConditionGenerated : RangedCondition {
    const char* GenerateType() const override { return "GoalsScoredCondition"; }
    static const engine::Table kTable;
};
const engine::Table GoalsScoredConditionGenerated::kTable =
    engine::Describe<GoalsScoredConditionGenerated, RangedCondition>("GoalsScoredConditionGenerated");

struct GoalsScoredInSingleMatchConditionGenerated : RangedCondition {
    const char* GenerateType() const override { return "GoalsScoredInSingleMatchCondition"; }
    static const engine::Table kTable;
};
const engine::Table GoalsScoredInSingleMatchConditionGenerated::kTable =
    engine::Describe<GoalsScoredInSingleMatchConditionGenerated, RangedCondition>(
        "GoalsScoredInSingleMatchConditionGenerated");

struct LeaguePointsGainedConditionGenerated : RangedCondition {
    const char* GenerateType() const override { return "LeaguePointsGainedCondition"; }
    static const engine::Table kTable;
};
const engine::Table LeaguePointsGainedConditionGenerated::kTable =
    engine::Describe<LeaguePointsGainedConditionGenerated, RangedCondition>(
        "LeaguePointsGainedConditionGenerated");

struct LeaguePromotionConditionGenerated : RangedCondition {
    const char* GenerateType() const override { return "LeaguePromotionCondition"; }
    static const engine::Table kTable;
};
const engine::Table LeaguePromotionConditionGenerated::kTable =
    engine::Describe<LeaguePromotionConditionGenerated, RangedCondition>("LeaguePromotionConditionGenerated");

struct MatchesInCategoryPlayedConditionGenerated : RangedCondition {
    match_flow::GameType MatchType{};
    const char* GenerateType() const override { return "MatchesInCategoryPlayedCondition"; }
    static const engine::Table kTable;
};
const engine::Table MatchesInCategoryPlayedConditionGenerated::kTable =
    engine::Describe<MatchesInCategoryPlayedConditionGenerated, RangedCondition>(
        "MatchesInCategoryPlayedConditionGenerated",
        {{"match_type", &MatchesInCategoryPlayedConditionGenerated::MatchType}});

struct MatchesInCategoryWonConditionGenerated : RangedCondition {
    match_flow::GameType MatchType{};
    const char* GenerateType() const override { return "MatchesInCategoryWonCondition"; }
    static const engine::Table kTable;
};
const engine::Table MatchesInCategoryWonConditionGenerated::kTable =
    engine::Describe<MatchesInCategoryWonConditionGenerated, RangedCondition>(
        "MatchesInCategoryWonConditionGenerated",
        {{"match_type", &MatchesInCategoryWonConditionGenerated::MatchType}});

struct MatchesInCategoryWonInStreakConditionGenerated : RangedCondition {
    match_flow::GameType GameType{};
    const char* GenerateType() const override { return "MatchesInCategoryWonInStreakCondition"; }
    static const engine::Table kTable;
};
const engine::Table MatchesInCategoryWonInStreakConditionGenerated::kTable =
    engine::Describe<MatchesInCategoryWonInStreakConditionGenerated, RangedCondition>(
        "MatchesInCategoryWonInStreakConditionGenerated",
        {{"game_type", &MatchesInCategoryWonInStreakConditionGenerated::GameType}});

struct MatchesPlayedConditionGenerated : RangedCondition {
    std::string MatchTemplateId;
    const char* GenerateType() const override { return "MatchesPlayedCondition"; }
    static const engine::Table kTable;
};
const engine::Table MatchesPlayedConditionGenerated::kTable =
    engine::Describe<MatchesPlayedConditionGenerated, RangedCondition>("MatchesPlayedConditionGenerated",
        {{"match_template_id", &MatchesPlayedConditionGenerated::MatchTemplateId}});

struct MatchesWonConditionGenerated : RangedCondition {
    const char* GenerateType() const override { return "MatchesWonCondition"; }
    static const engine::Table kTable;
};
const engine::Table MatchesWonConditionGenerated::kTable =
    engine::Describe<MatchesWonConditionGenerated, RangedCondition>("MatchesWonConditionGenerated");

struct MatchesWonInStreakConditionGenerated : RangedCondition {
    const char* GenerateType() const override { return "MatchesWonInStreakCondition"; }
    static const engine::Table kTable;
};
const engine::Table MatchesWonInStreakConditionGenerated::kTable =
    engine::Describe<MatchesWonInStreakConditionGenerated, RangedCondition>(
        "MatchesWonInStreakConditionGenerated");

struct PlayerLevelUpConditionGenerated : RangedCondition {
    const char* GenerateType() const override { return "PlayerLevelUpCondition"; }
    static const engine::Table kTable;
};
const engine::Table PlayerLevelUpConditionGenerated::kTable =
    engine::Describe<PlayerLevelUpConditionGenerated, RangedCondition>("PlayerLevelUpConditionGenerated");

struct ProductCompletedConditionGenerated : VOGeneratableCondition {
    int MissingPartsThreshold = 0;
    const char* GenerateType() const override { return "ProductCompletedCondition"; }
    static const engine::Table kTable;
};
const engine::Table ProductCompletedConditionGenerated::kTable =
    engine::Describe<ProductCompletedConditionGenerated, VOGeneratableCondition>(
        "ProductCompletedConditionGenerated",
        {{"product_part_threshold", &ProductCompletedConditionGenerated::MissingPartsThreshold}});

struct AddBoosterGeneratableAction : VOGeneratableAction {
    std::string BoosterId;
    const char* GenerateType() const override { return "AddBoosterAction"; }
    static const engine::Table kTable;
};
const engine::Table AddBoosterGeneratableAction::kTable =
    engine::Describe<AddBoosterGeneratableAction, VOGeneratableAction>(
        "AddBoosterGeneratableAction", {{"booster_id", &AddBoosterGeneratableAction::BoosterId}});

struct AddSpecificProductAction : VOGeneratableAction {
    std::string ProductId;
    const char* GenerateType() const override { return "AddProductAction"; }
    static const engine::Table kTable;
};
const engine::Table AddSpecificProductAction::kTable =
    engine::Describe<AddSpecificProductAction, VOGeneratableAction>(
        "AddSpecificProductAction", {{"product_id", &AddSpecificProductAction::ProductId}});

struct AddProductByCategoryAction : VOGeneratableAction {
    products::ProductCategory Category{};
    const char* GenerateType() const override { return "AddProductAction"; }
    static const engine::Table kTable;
};
const engine::Table AddProductByCategoryAction::kTable =
    engine::Describe<AddProductByCategoryAction, VOGeneratableAction>(
        "AddProductByCategoryAction", {{"category", &AddProductByCategoryAction::Category}});

struct AddConsumableByQualityAction : VOGeneratableAction {
    products::ProductCategory Category{};
    club::PlayerQuality Quality{};
    const char* GenerateType() const override { return "AddProductAction"; }
    static const engine::Table kTable;
};
const engine::Table AddConsumableByQualityAction::kTable =
    engine::Describe<AddConsumableByQualityAction, VOGeneratableAction>("AddConsumableByQualityAction",
        {{"category", &AddConsumableByQualityAction::Category},
            {"quality", &AddConsumableByQualityAction::Quality}});

struct GrantSpecificBalanceAction : VOGeneratableAction {
    economy::Currency Currency{};
    const char* GenerateType() const override { return "GrantBalanceAction"; }
    static const engine::Table kTable;
};
const engine::Table GrantSpecificBalanceAction::kTable =
    engine::Describe<GrantSpecificBalanceAction, VOGeneratableAction>(
        "GrantSpecificBalanceAction", {{"currency", &GrantSpecificBalanceAction::Currency}});

struct GrantXpRangeAction : VOGeneratableAction {
    GrantXpRangeAction() { MinAmount = MaxAmount = 1; }
    bool ScaleWithLevel = true;
    const char* GenerateType() const override { return "GrantXpAction"; }
    static const engine::Table kTable;
};
const engine::Table GrantXpRangeAction::kTable = engine::Describe<GrantXpRangeAction, VOGeneratableAction>(
    "GrantXpRangeAction", {{"scale_with_level", &GrantXpRangeAction::ScaleWithLevel}});

}

const engine::Table VOGeneratableCondition::kTable =
    engine::Describe<VOGeneratableCondition>("VOGeneratableCondition",
        {engine::ComputedField<VOGeneratableCondition, &IdOf<VOGeneratableCondition>>("_id"),
            engine::ComputedField<VOGeneratableCondition, &VOGeneratableCondition::GenerateType>("type"),
            {"calc_start_count", &VOGeneratableCondition::CalcStartCount},
            {"chance", &VOGeneratableCondition::Chance}});

const engine::Table* VOGeneratableCondition::ClassFor(const engine::JsonValue& json)
{
    return ClassById(json, kTable);
}

const engine::Table VOGeneratableAction::kTable = engine::Describe<VOGeneratableAction>("VOGeneratableAction",
    {engine::ComputedField<VOGeneratableAction, &IdOf<VOGeneratableAction>>("_id"),
        engine::ComputedField<VOGeneratableAction, &VOGeneratableAction::GenerateType>("type"),
        {"min_amount", &VOGeneratableAction::MinAmount}, {"max_amount", &VOGeneratableAction::MaxAmount}});

const engine::Table* VOGeneratableAction::ClassFor(const engine::JsonValue& json)
{
    return ClassById(json, kTable);
}

}
