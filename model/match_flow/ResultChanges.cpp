#include "model/match_flow/ResultChanges.h"

#include "engine/base/Text.h"
#include "model/Change.h"
#include "model/app/LevelChanges.h"
#include "model/app/StatisticRules.h"
#include "model/club/LeagueRules.h"
#include "model/club/PlayerRules.h"
#include "model/club/TeamRules.h"
#include "model/park/EmployeeRules.h"
#include "model/triggers/RewardActions.h"

#include <fmt/format.h>

#include <algorithm>
#include <cmath>

namespace match_flow {
namespace {

constexpr int kMostGoals = 99;
constexpr int kGoalsOfSurrender = 2;
constexpr size_t kKeptResults = 100; // A game repeats only its newest reports.
constexpr int kChances = 101; // A roll gives 0 to 100.

template <class E>
std::string LowerName(E value)
{
    return engine::ToLower(engine::NameOf(value));
}

void Require(bool condition, const char* fault)
{
    if (!condition)
        throw engine::Error(fault);
}

void CheckPlayers(const model::Club& club, const VOGameReward& result)
{
    std::vector<core::MongoId> lineup;
    for (const auto& player : club::GetTeamPlayers(club))
        lineup.push_back(player->Id);
    Require(club::IsLineupComplete(club) && std::ranges::is_permutation(lineup, result.UsedPlayerIds),
        "these are not the six of the lineup");
    Require(
        IsPossibleXp(*club.Templates, result.BonusPlayerXp, lineup), "a match does not give such experience");
}

void CheckScore(const VOGameTemplate& kind, const VOGameReward& result)
{
    const int most = kind.RequiredGoals > 0 ? std::max(kind.RequiredGoals, kGoalsOfSurrender) : kMostGoals;
    const auto [fewer, more] = std::minmax(result.ScoredGoals, result.OpponentGoals);
    Require(result.Result >= Result::HomeWin && result.Result <= Result::Draw, "a match does not end so");
    Require(fewer >= 0 && more <= most, "a match does not have such a score");
    Require(
        result.IsDraw() == (fewer == more) && result.IsWon() == (result.ScoredGoals > result.OpponentGoals),
        "the goals name another winner");
    Require(!result.UserLeft || result.ScoredGoals < result.OpponentGoals, "who gives up has lost");
}

void CountOfflineGames(model::Club& club, float more)
{
    app::IncrementStat(club, "offline_games_daily", more);
    app::IncrementStat(club, "offline_games_for_mm_daily", more);
}

// A match against somebody gives one back to the day's cap, and ends the longer wait for the computer.
void CountOnlineGame(model::Club& club)
{
    app::SetStat(club, "offline_games_for_mm_daily", 0);
    if (app::GetStatValue(club, "offline_games_daily") > 0)
        app::IncrementStat(club, "offline_games_daily", -1);
}

bool IsCollected(const engine::Ref<VOGameReward>& result) { return result->IsCollected; }

engine::Ref<VOGameReward> WaitingResult(const model::Club& club, const core::MongoId& id)
{
    const engine::Ref<VOGameReward> result = core::FindById(club.Results, id);
    Require(result && !result->IsCollected, "no such result waits");
    return result;
}

template <class Kind>
const Kind& KindOf(const model::Club& club, const core::MongoId& resultId)
{
    const core::MongoId id = WaitingResult(club, resultId)->GameTemplateId;
    const engine::Ref<Kind> kind = engine::RefCast<Kind>(core::FindById(club.Templates->Games, id));
    Require(kind != nullptr, "the result is of another kind of match");
    return *kind;
}

void Roll(model::Club& club, const std::vector<triggers::VOActionWithChance>& rewards, triggers::Actions& won)
{
    for (const triggers::VOActionWithChance& reward : rewards) {
        if (reward.Chance >= club.Draw(kChances))
            won.push_back(reward.Action);
    }
}

void Rate(model::Club& club, const VOGameReward& result)
{
    VOElo elo = RatingOf(club, result.GameTemplateId);
    elo.Rating += result.OwnEloChange.Rating;
    elo.RatingVolatility += result.OwnEloChange.RatingVolatility;
    elo.RatingDeviation += result.OwnEloChange.RatingDeviation;
    ++elo.MatchesTotal;
    ++(result.IsWon() ? elo.MatchesWon : elo.MatchesLost);
    club.User->MatchStatistics[result.GameTemplateId.Value()] = engine::MakeRef<VOElo>(elo);
}

void CountGoalsAndStreaks(model::Club& club, const VOGameTemplate& kind, const VOGameReward& result)
{
    const auto goals = static_cast<float>(result.ScoredGoals);
    app::IncrementStat(club, "goals_scored", goals);
    app::IncrementStat(club, "goals_scored_daily", goals);
    app::SetStat(club, "goals_scored_single_match", goals);
    for (const std::string& streak :
        {std::string("matches_won_streak"), "matches_won_" + LowerName(kind.Type) + "__streak"})
        app::SetStat(club, streak, result.IsWon() ? app::GetStatValue(club, streak) + 1 : 0);
}

void CountMoney(model::Club& club, const VOGameTemplate& kind, const triggers::Actions& granted)
{
    for (const engine::Ref<triggers::VOAction>& action : granted) {
        if (const auto money = engine::RefCast<triggers::GrantBalanceAction>(action)) {
            const std::string gained = LowerName(money->Currency) + "_gained";
            app::IncrementStat(club, kind.Id.Value() + "_" + gained, static_cast<float>(money->Amount));
            app::IncrementStat(club, gained + "_daily", static_cast<float>(money->Amount));
        }
    }
}

// Does what all results do. `extra` is granted after the rewards that were rolled.
void Collect(model::Club& club, GrantGameRewardsRequest& request, const VOGameTemplate& kind,
    const engine::Ref<triggers::VOAction>& extra = {})
{
    // The mark goes on a copy, because a copy of the club shares the results.
    const engine::Ref<VOGameReward> waiting = WaitingResult(club, request.ResultId);
    const auto result = engine::MakeRef<VOGameReward>(*waiting);
    result->IsCollected = true;
    std::ranges::replace(club.Results, waiting, result);

    triggers::Actions granted;
    Roll(club, kind.ParticipationRewards, granted);
    if (result->IsWon())
        Roll(club, kind.WinRewards, granted);
    if (extra)
        granted.push_back(extra);

    app::GrantXp(club, 1);
    Rate(club, *result);
    if (!result->IsOfflineGame)
        CountOnlineGame(club);
    CountGoalsAndStreaks(club, kind, *result);
    for (const core::MongoId& id : result->UsedPlayerIds) {
        const engine::Ref<club::VOPlayer> player = core::FindById(club.User->Players, id);
        if (!player)
            continue; // He was sold meanwhile.
        club::IncreaseMatchesPlayed(club, *player);
        if (!result->UserLeft)
            club::GrantPlayerXp(club, *player, PlayerXpOf(club, *result, id));
    }
    triggers::RunActions(club, granted, request.ActionParams);
    CountMoney(club, kind, granted);
    club.Tell(GameRewardsGrantedMessage{&club, result, granted});
}

}

VOElo RatingOf(const model::Club& club, const core::MongoId& gameTemplate)
{
    const auto found = club.User->MatchStatistics.find(gameTemplate.Value());
    if (found != club.User->MatchStatistics.end() && found->second)
        return *found->second;
    return {
        .Rating = club.Templates->Constant("elo_start_value"),
        .RatingDeviation = club.Templates->Constant("glicko_rating_default_deviation"),
        .RatingVolatility = club.Templates->Constant("glicko_rating_default_volatility"),
    };
}

int PlayerXpOf(const model::Club& club, const VOGameReward& result, const core::MongoId& player)
{
    if (result.UserLeft)
        return 0;
    const int earned =
        GetPlayerBaseXp(*club.Templates) + CalcPlayerBonusXp(*club.Templates, result.BonusPlayerXp, player);
    const float factor = core::FindById(club.Templates->Games, result.GameTemplateId)->XpFactor;
    const float xp = std::floor(static_cast<float>(earned) * factor);
    const int trainer = std::max(park::GetBonusForType(club, park::EmployeeType::Trainer, club.Now), 0);
    return engine::ToInt32(xp + std::ceil(xp * static_cast<float>(trainer) / 100));
}

bool IsPossibleXp(
    const model::Templates& templates, const XpList& xp, const std::vector<core::MongoId>& lineup)
{
    const auto hasPlayed = [&](const core::MongoId& id) { return std::ranges::count(lineup, id) > 0; };
    for (const auto& [type, earners] : xp) {
        if (type < XpType::Pass || type > XpType::Save || !std::ranges::all_of(earners, hasPlayed)
            || std::ssize(earners) > engine::ToInt32(templates.Constant(XpThresholdKey(type))))
            return false;
    }
    return true;
}

void KeepResult(model::Club& club, const engine::Ref<VOGameReward>& result)
{
    const auto oldest = std::ranges::find_if(club.Results, IsCollected);
    if (club.Results.size() >= kKeptResults && oldest != club.Results.end())
        club.Results.erase(oldest);
    club.Results.push_back(result);
}

const engine::Table CreateOfflineGameResultCommand::kTable =
    model::DescribeChange<CreateOfflineGameResultCommand>("createOfflineGameResult",
        {
            {"game_template_id", &CreateOfflineGameResultCommand::GameTemplateId},
            {"outcome", &CreateOfflineGameResultCommand::Outcome},
            {"is_home_team", &CreateOfflineGameResultCommand::IsHomeTeam},
            {"player_ids", &CreateOfflineGameResultCommand::PlayerIds},
            {"opponent_goals", &CreateOfflineGameResultCommand::OpponentGoals},
        });

VOGameReward CreateOfflineGameResultCommand::Result() const
{
    return {
        .Id = Outcome.GameId,
        .GameId = Outcome.GameId,
        .GameTemplateId = GameTemplateId,
        .Result = Outcome.Winner,
        .IsHomeTeam = IsHomeTeam,
        .UsedPlayerIds = PlayerIds,
        .BonusPlayerXp = Outcome.PlayerXp.value_or(XpList()),
        .ScoredGoals = Outcome.UserGoals,
        .OpponentGoals = OpponentGoals,
        .IsOfflineGame = true,
        .UserLeft = Outcome.UserLeft,
    };
}

void CreateOfflineGameResultCommand::Apply(model::Club& club)
{
    const auto result = engine::MakeRef<VOGameReward>(Result());
    if (core::FindById(club.Results, result->Id))
        return;
    Require(static_cast<bool>(result->Id), "a match has an id");
    result->Id = club.NewId(result->Id);
    const engine::Ref<VOGameTemplate> kind = core::FindById(club.Templates->Games, GameTemplateId);
    Require(kind && kind->Type != GameType::Offline, "no such match counts");
    if (const auto league = engine::RefCast<club::VOLeagueTemplate>(kind))
        Require(club::HasMatchLeft(club, *league), "the match is none of the club's run");
    CheckPlayers(club, *result);
    CheckScore(*kind, *result);
    Require(club.Results.size() < kKeptResults || std::ranges::any_of(club.Results, IsCollected),
        "too many results wait");

    KeepResult(club, result);
    CountOfflineGames(club, 1);
}

void CreateOfflineGameResultCommand::TakeBack(model::Club& club) const
{
    if (std::erase(club.Results, core::FindById(club.Results, Outcome.GameId)) > 0)
        CountOfflineGames(club, -1);
}

const engine::Table GrantGameRewardsRequest::kTable =
    engine::Describe<GrantGameRewardsRequest, economy::Paid>("GrantGameRewardsRequest",
        {
            {"result_id", &GrantGameRewardsRequest::ResultId},
            {"action_params", &GrantGameRewardsRequest::ActionParams},
        });

const engine::Table GrantMatchRewardsRequest::kTable =
    model::DescribeChange<GrantMatchRewardsRequest, GrantGameRewardsRequest>("collectMatchRewards");

economy::Price GrantMatchRewardsRequest::Price(const model::Club& club) const
{
    return KindOf<VOMatchTemplate>(club, ResultId).Price;
}

void GrantMatchRewardsRequest::Apply(model::Club& club)
{
    const auto& kind = KindOf<VOMatchTemplate>(club, ResultId);
    const bool earnsExtra = WaitingResult(club, ResultId)->IsWon() && kind.RequiredMatchesWon > 0
        && (RatingOf(club, kind.Id).MatchesWon + 1) % kind.RequiredMatchesWon == 0;
    Collect(club, *this, kind, earnsExtra ? kind.MatchesWonReward : nullptr);
}

const engine::Table GrantLeagueRewardsRequest::kTable =
    model::DescribeChange<GrantLeagueRewardsRequest, GrantGameRewardsRequest>("collectLeagueRewards");

economy::Price GrantLeagueRewardsRequest::Price(const model::Club& club) const
{
    return KindOf<club::VOLeagueTemplate>(club, ResultId).Price;
}

void GrantLeagueRewardsRequest::Apply(model::Club& club)
{
    const engine::Ref<VOGameReward> result = WaitingResult(club, ResultId);
    Collect(club, *this, KindOf<club::VOLeagueTemplate>(club, ResultId));

    club::VOUserLeagueInfo& run = *club.User->LeagueInfo;
    if (run.CurrentLeague != result->GameTemplateId)
        return; // Its run was ended meanwhile.
    const int points = result->IsWon() ? club::kPointsForWin : result->IsDraw() ? club::kPointsForDraw : 0;
    if (points > 0)
        app::IncrementStat(club, app::StatisticTypes::TYPE_LEAGUE_POINTS_GAINED, static_cast<float>(points));
    run.Points += points;
    ++run.PlayedGames;
    run.Results.push_back(fmt::format("{} : {}", result->ScoredGoals, result->OpponentGoals));
}

}
