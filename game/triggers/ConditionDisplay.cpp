#include "triggers/ConditionDisplay.h"

#include "core/Localization.h"
#include "economy/PriceTexts.h"
#include "engine/base/Text.h"
#include "feedback/Icons.h"
#include "model/club/LeagueRules.h"
#include "model/club/VOLeagueTemplate.h"
#include "model/products/WarehouseRules.h"
#include "model/tasks/AchievementRules.h"
#include "model/triggers/ClubConditions.h"
#include "model/triggers/EconomyConditions.h"
#include "model/triggers/FlowConditions.h"
#include "model/triggers/StatisticConditions.h"
#include "model/triggers/TaskConditions.h"
#include "net/Changes.h"
#include "products/ProductUtils.h"
#include "triggers/Condition.h"

#include <map>

namespace triggers {
namespace {

using core::Loca;
namespace Icons = feedback::Icons;

// The keys of a kind's texts, and its icon.
struct Keys {
    const char* Text = "";
    const char* Tooltip = "";
    const char* Icon = "";
};

const std::map<std::string, Keys> kKeys{
    {"BoosterOpenedCondition", {"task_booster_opened_text", "", Icons::BOOSTER}},
    {"ConvertProductCondition", {"task_text_product_converted"}},
    {"ProductCompletedCondition", {"task_complete_product_text"}},
    {"DaysPlayedCondition", {"task_days_played_text", "", Icons::CALENDAR}},
    {"EmblemChangedCondition", {"task_emblem_changed_text", "task_emblem_changed_tooltip"}},
    {"FriendHelpedCondition", {"task_help_friends_text"}},
    {"GoalsScoredCondition", {"task_goals_scored_text", "task_goals_scored_tooltip", Icons::ShootBall}},
    {"GoalsScoredInSingleMatchCondition",
        {"task_goals_scored_in_single_match_text", "task_goals_scored_in_single_match_tooltip",
            Icons::ShootBall}},
    {"GoalsScoredPerDayCondition",
        {"task_goals_score_per_day_text", "task_goals_score_per_day_text", Icons::ShootBall}},
    {"ItemSoldCondition", {"task_sell_item_text"}},
    {"ItemUsedCondition", {"task_item_used_text", "task_item_used_tooltip"}},
    {"LeaguePointsGainedCondition", {"task_league_points_gained_text", "task_league_points_gained_tooltip"}},
    {"MatchesWonInStreakCondition",
        {"task_matches_won_in_streak_text", "task_matches_won_in_streak_tooltip"}},
    {"MatchesInCategoryWonInStreakCondition",
        {"task_matches_won_category_streak_text", "task_matches_won_category_streak_tooltip"}},
    {"PlayerLevelUpCondition",
        {"task_player_levelup_text", "task_player_levelup_tooltip", Icons::PlayerLevelUp}},
    {"TeamAvatarChangedCondition", {"task_team_avatar_changed_text", "task_team_avatar_changed_tooltip"}},
    {"TeamCompositionChangedCondition",
        {"task_team_composition_changed_text", "task_team_composition_changed_tooltip"}},
    {"BalanceGainedInMatchCondition",
        {"task_balance_gained_match_text", "task_balance_gained_match_tooltip"}},
    {"DailyBalanceGainedInMatchCondition",
        {"task_balance_gained_match_daily_text", "task_balance_gained_match_daily_text"}},
    {"TaskProviderTasksCompletedCondition",
        {"task_provider_tasks_completed_text", "task_provider_tasks_completed_tooltip"}},
    {"AllMatchesPlayedCondition",
        {"task_all_matches_played_text", "task_all_matches_played_tooltip", Icons::ICON_ALL_MATCHES_PLAYED}},
    {"MatchesWonCondition", {"task_matches_won_text", "task_matches_won_text"}},
    {"MatchesPlayedCondition", {"task_matches_played_text", "task_matches_played_text"}},
    {"MatchesWonPerTemplateCondition",
        {"task_matches_won_template_text", "task_matches_won_template_tooltip"}},
    {"MatchesInCategoryPlayedCondition",
        {"task_matches_played_category_text", "task_matches_played_category_text"}},
    {"MatchesInCategoryWonCondition", {"task_matches_won_category_text", "task_matches_won_category_text"}},
    {"LevelReachedCondition", {"condition_level_reached_text"}},
    {"RepeatingLevelReachedCondition", {"condition_repeats_x_level_text"}},
    {"PlayerOnLevelCondition", {"task_player_on_level"}},
    {"PlayerWithRarityOnLevelCondition", {"task_player_on_level_rarity", "task_player_on_level_rarity"}},
    {"LeaguePromotionCondition",
        {"task_league_promotion_text", "task_league_promotion_tooltip", Icons::ICON_LEAGUE_PROMOTION}},
    {"UserInLeagueCondition",
        {"task_user_in_league_text", "task_user_in_league_tooltip", Icons::ICON_LEAGUE_PROMOTION}},
    {"FriendsInListCondition", {"task_have_friends_text", "", Icons::FRIENDS}},
    {"FriendsInvitedCondition", {"task_invited_friends_text", "", Icons::FRIENDS}},
    {"BalanceChangedCondition", {"task_balance_changed_text"}},
    {"ProductNearCompletionCondition", {"task_complete_product"}},
    {"ShopItemsAvailableCondition", {"task_shop_items_available_text"}},
    {"AchievementLevelCompletedCondition", {"task_achievement_near_completion"}},
    {"AchievementNearCompletionCondition", {"task_achievement_near_completion"}},
};

// The same for one condition, with the values that go into its texts.
struct Wording {
    std::string Text, Tooltip, Icon;
    core::LocaTokens Tokens;

    void Add(const char* token, const std::string& key) { Tokens.emplace_back(token, Loca::Get(key)); }

    template <class Enum>
    void Add(const char* token, const char* before, Enum value, const char* after = "")
    {
        Add(token, before + engine::ToLower(engine::NameOf(value)) + after);
    }
};

template <class T>
const T* As(const VOCondition& condition)
{
    return dynamic_cast<const T*>(&condition);
}

const model::Club& Club() { return core::EnsuredService<net::IChanges>()->Club(); }

void AddProduct(Wording& wording, const core::MongoId& id)
{
    wording.Tokens.emplace_back("identifier", products::ProductUtils::GetTranslation(id));
    if (const auto product = products::FindProduct(Club(), id))
        wording.Icon = products::ProductUtils::GetProductImageName(*product);
}

void AddLeague(Wording& wording, int number)
{
    for (const auto& league : club::LeaguesOf(*Club().Templates)) {
        if (league->League == number)
            wording.Add("league", league->Id.Value() + "_name");
    }
}

void AddAchievement(Wording& wording, const core::MongoId& id)
{
    const auto achievement = tasks::FindAchievement(Club(), id);
    if (const auto condition = achievement ? tasks::CurrentCondition(Club(), *achievement) : nullptr)
        wording.Icon = DisplayOf(*condition).Icon;
}

// Adds what depends on the fields of a kind.
void AddFields(Wording& wording, const VOCondition& condition)
{
    if (const auto pack = As<BoosterOpenedCondition>(condition); pack && !pack->BoosterTemplateId.empty()) {
        wording.Text = "task_booster_type_opened_text";
        wording.Add("boosterType", "booster_" + pack->BoosterTemplateId + "_name");
    }
    if (const auto converted = As<ConvertProductCondition>(condition))
        wording.Add("product", "product_" + converted->ProductId + "_name");
    if (const auto completed = As<ProductCompletedCondition>(condition))
        AddProduct(wording, core::MongoId(completed->ProductId));
    if (const auto sold = As<ItemSoldCondition>(condition))
        AddProduct(wording, core::MongoId(sold->ObjectId));
    if (const auto used = As<ItemUsedCondition>(condition))
        wording.Add("item", "product_" + used->ItemId + "_name");
    if (const auto streak = As<MatchesInCategoryWonInStreakCondition>(condition))
        wording.Add("type", "game_type_", streak->GameType, "_name");
    if (const auto gained = As<BalanceGainedInMatchCondition>(condition)) {
        wording.Add("balance", economy::GetCurrencyLocaKey(gained->Currency));
        wording.Add("match", gained->MatchTemplateId + "_name");
        wording.Icon = Icons::GetIconForCurrency(gained->Currency);
    }
    if (const auto daily = As<DailyBalanceGainedInMatchCondition>(condition))
        wording.Add("currency", economy::GetCurrencyLocaKey(daily->Currency));
    if (const auto balance = As<BalanceChangedCondition>(condition))
        wording.Add("currency", economy::GetCurrencyLocaKey(balance->Currency));
    if (const auto sponsor = As<TaskProviderTasksCompletedCondition>(condition))
        wording.Add("provider", "", sponsor->Provider, "_name");
    if (const auto finished = As<TasksFinishedByProviderCondition>(condition))
        wording.Text = "condition_tasks_finished_for_" + finished->ProviderId + "_text";
    if (const auto played = As<MatchesPlayedCondition>(condition))
        wording.Add("matchType", played->MatchTemplateId + "_name");
    if (const auto won = As<MatchesWonPerTemplateCondition>(condition))
        wording.Add("template", won->MatchTemplateId + "_name");
    if (const auto played = As<MatchesInCategoryPlayedCondition>(condition))
        wording.Add("matchType", "game_type_", played->MatchType, "_name");
    if (const auto won = As<MatchesInCategoryWonCondition>(condition))
        wording.Add("matchType", "game_type_", won->MatchType, "_name");
    if (const auto player = As<PlayerWithRarityOnLevelCondition>(condition))
        wording.Add("rarity", "player_quality_", player->Quality);
    if (const auto league = As<UserInLeagueCondition>(condition))
        AddLeague(wording, league->LeagueToReach);
    if (const auto completed = As<AchievementLevelCompletedCondition>(condition))
        AddAchievement(wording, completed->AchievementId);
}

}

ConditionDisplay DisplayOf(const VOCondition& condition)
{
    const auto found = kKeys.find(condition.Type());
    const Keys keys = found == kKeys.end() ? Keys() : found->second;
    Wording wording{keys.Text, keys.Tooltip, keys.Icon, {{"amount", condition.EffectiveTarget()}}};
    AddFields(wording, condition);
    // A text may have a form of its own for a target of 1.
    const auto text = [&](const std::string& key) {
        const bool isOne = condition.EffectiveTarget() == 1 && Loca::Exists(key + "_one");
        return key.empty() ? key : Loca::Get(isOne ? key + "_one" : key, wording.Tokens);
    };
    return {text(wording.Text), text(wording.Tooltip), wording.Icon};
}

std::string GetProgressText(const Condition& condition)
{
    const VOCondition& kind = condition.Template();
    if (As<LevelPercentReachedCondition>(kind))
        return {};
    if (As<ProbabilityCondition>(kind))
        return "Dont use in frontend";
    return DisplayOf(kind).TaskText + " "
        + GetProgressNumberText(condition.ShownProgress(), condition.Target());
}

std::string GetProgressNumberText(int current, int target)
{
    return Loca::Get("simple_progress_text", {{"current", current}, {"target", target}});
}

}
