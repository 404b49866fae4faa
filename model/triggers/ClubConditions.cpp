#include "model/triggers/ClubConditions.h"

#include "engine/base/Table.h"
#include "model/Club.h"
#include "model/app/LevelChanges.h"
#include "model/club/LeagueRules.h"
#include "model/club/TeamRules.h"
#include "model/club/VOLeagueTemplate.h"
#include "model/match_flow/VOElo.h"

#include <algorithm>
#include <cmath>

namespace triggers {
namespace {

using match_flow::VOElo;

constexpr int kBelowAllLeagues = 1000;

int CountIn(const model::Club& club, const std::string& gameTemplate, int VOElo::*count)
{
    const auto found = club.User->MatchStatistics.find(gameTemplate);
    return found == club.User->MatchStatistics.end() || !found->second ? 0 : (*found->second).*count;
}

int CountAll(const model::Club& club, int VOElo::*count, std::optional<match_flow::GameType> type = {})
{
    int sum = 0;
    for (const auto& game : club.Templates->Games) {
        if (!type || game->Type == *type)
            sum += CountIn(club, game->Id.Value(), count);
    }
    return sum;
}

int HighestLevel(const model::Club& club, std::optional<club::PlayerQuality> quality = {})
{
    int highest = 0;
    for (const auto& player : club.User->Players) {
        if (!quality || player->PlayerQuality == *quality)
            highest = std::max(highest, player->Level);
    }
    return highest;
}

}

const engine::Table AllMatchesPlayedCondition::kTable =
    engine::Describe<AllMatchesPlayedCondition, VOCondition>("AllMatchesPlayedCondition");

int AllMatchesPlayedCondition::CalcProgress(const model::Club& club) const
{
    return CountAll(club, &VOElo::MatchesTotal);
}

const engine::Table MatchesWonCondition::kTable =
    engine::Describe<MatchesWonCondition, VOCondition>("MatchesWonCondition");

int MatchesWonCondition::CalcProgress(const model::Club& club) const
{
    return CountAll(club, &VOElo::MatchesWon);
}

const engine::Table MatchesPlayedCondition::kTable = engine::Describe<MatchesPlayedCondition, VOCondition>(
    "MatchesPlayedCondition", {{"match_template_id", &MatchesPlayedCondition::MatchTemplateId}});

int MatchesPlayedCondition::CalcProgress(const model::Club& club) const
{
    return CountIn(club, MatchTemplateId, &VOElo::MatchesTotal);
}

const engine::Table MatchesWonPerTemplateCondition::kTable =
    engine::Describe<MatchesWonPerTemplateCondition, VOCondition>("MatchesWonPerTemplateCondition",
        {{"match_template_id", &MatchesWonPerTemplateCondition::MatchTemplateId}});

int MatchesWonPerTemplateCondition::CalcProgress(const model::Club& club) const
{
    return CountIn(club, MatchTemplateId, &VOElo::MatchesWon);
}

const engine::Table MatchesInCategoryPlayedCondition::kTable =
    engine::Describe<MatchesInCategoryPlayedCondition, VOCondition>(
        "MatchesInCategoryPlayedCondition", {{"match_type", &MatchesInCategoryPlayedCondition::MatchType}});

int MatchesInCategoryPlayedCondition::CalcProgress(const model::Club& club) const
{
    return CountAll(club, &VOElo::MatchesTotal, MatchType);
}

const engine::Table MatchesInCategoryWonCondition::kTable =
    engine::Describe<MatchesInCategoryWonCondition, VOCondition>(
        "MatchesInCategoryWonCondition", {{"match_type", &MatchesInCategoryWonCondition::MatchType}});

int MatchesInCategoryWonCondition::CalcProgress(const model::Club& club) const
{
    return CountAll(club, &VOElo::MatchesWon, MatchType);
}

const engine::Table LevelReachedCondition::kTable =
    engine::Describe<LevelReachedCondition, VOCondition>("LevelReachedCondition");

int LevelReachedCondition::CalcProgress(const model::Club& club) const { return club.User->CurrentLevel; }

const engine::Table RepeatingLevelReachedCondition::kTable =
    engine::Describe<RepeatingLevelReachedCondition, VOCondition>("RepeatingLevelReachedCondition",
        {{"start_level", &RepeatingLevelReachedCondition::StartLevel},
            {"level_repeat_steps", &RepeatingLevelReachedCondition::RepeatSteps},
            {"max_level", &RepeatingLevelReachedCondition::MaxLevel}});

int RepeatingLevelReachedCondition::CalcProgress(const model::Club&) const { return 0; }

bool RepeatingLevelReachedCondition::MayBeFulfilled(const model::Club& club) const
{
    return NotCondition || IsPassed(1, club.User->CurrentLevel);
}

bool RepeatingLevelReachedCondition::IsPassed(int oldLevel, int newLevel) const
{
    const int last = MaxLevel >= 1 ? std::min(newLevel, MaxLevel) : newLevel;
    for (int level = std::max(oldLevel + 1, StartLevel); level <= last; ++level) {
        if (RepeatSteps == 0 ? level == StartLevel : (level - StartLevel) % RepeatSteps == 0)
            return true;
    }
    return false;
}

const engine::Table LevelPercentReachedCondition::kTable =
    engine::Describe<LevelPercentReachedCondition, VOCondition>("LevelPercentReachedCondition",
        {{"level", &LevelPercentReachedCondition::Level},
            {"percent", &LevelPercentReachedCondition::Percent}});

int LevelPercentReachedCondition::CalcProgress(const model::Club& club) const
{
    const app::UserLevel now = app::LevelOf(club);
    if (now.Level != Level)
        return now.Level > Level;
    if (now.NextLevelXp <= now.CurrentLevelXp)
        return 1;
    const float part = static_cast<float>(now.Xp - now.CurrentLevelXp)
        / static_cast<float>(now.NextLevelXp - now.CurrentLevelXp);
    return std::floor(part * 100) >= static_cast<float>(Percent);
}

const engine::Table PlayerOnLevelCondition::kTable =
    engine::Describe<PlayerOnLevelCondition, VOCondition>("PlayerOnLevelCondition");

int PlayerOnLevelCondition::CalcProgress(const model::Club& club) const { return HighestLevel(club); }

const engine::Table PlayerWithRarityOnLevelCondition::kTable =
    engine::Describe<PlayerWithRarityOnLevelCondition, VOCondition>(
        "PlayerWithRarityOnLevelCondition", {{"quality", &PlayerWithRarityOnLevelCondition::Quality}});

int PlayerWithRarityOnLevelCondition::CalcProgress(const model::Club& club) const
{
    return HighestLevel(club, Quality);
}

const engine::Table PlayerInTeamStaminaDepletedCondition::kTable =
    engine::Describe<PlayerInTeamStaminaDepletedCondition, VOCondition>(
        "PlayerInTeamStaminaDepletedCondition");

int PlayerInTeamStaminaDepletedCondition::CalcProgress(const model::Club& club) const
{
    return std::ranges::any_of(
        club::GetTeamPlayers(club), [](const auto& player) { return player->CurrentStamina < 1; });
}

const engine::Table LeaguePromotionCondition::kTable =
    engine::Describe<LeaguePromotionCondition, VOCondition>("LeaguePromotionCondition");

int LeaguePromotionCondition::CalcProgress(const model::Club& club) const
{
    const auto league = club::GetUserLeagueTemplate(club);
    return league ? kBelowAllLeagues - league->League : 0;
}

const engine::Table UserInLeagueCondition::kTable = engine::Describe<UserInLeagueCondition, VOCondition>(
    "UserInLeagueCondition", {{"league_to_reach", &UserInLeagueCondition::LeagueToReach}});

int UserInLeagueCondition::CalcProgress(const model::Club& club) const
{
    const auto league = club::GetUserLeagueTemplate(club);
    return league && league->League == LeagueToReach;
}

const engine::Table FriendsInListCondition::kTable =
    engine::Describe<FriendsInListCondition, VOCondition>("FriendsInListCondition");

int FriendsInListCondition::CalcProgress(const model::Club&) const { return 0; }

const engine::Table FriendsInvitedCondition::kTable =
    engine::Describe<FriendsInvitedCondition, VOCondition>("FriendsInvitedCondition");

int FriendsInvitedCondition::CalcProgress(const model::Club&) const { return 0; }

}
