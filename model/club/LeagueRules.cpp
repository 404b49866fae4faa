#include "model/club/LeagueRules.h"

#include "model/Change.h"
#include "model/match_flow/VOGameReward.h"

#include <algorithm>

namespace club {
namespace {

// Returns by how much the number of the league changes.
int StepAfter(LeagueThresholdType outcome)
{
    switch (outcome) {
    case LeagueThresholdType::Champion:
    case LeagueThresholdType::Promotion:
        return -1;
    case LeagueThresholdType::Relegation:
        return 1;
    case LeagueThresholdType::Hold:
        break;
    }
    return 0;
}

}

std::vector<engine::Ref<VOLeagueTemplate>> LeaguesOf(const model::Templates& templates)
{
    std::vector<engine::Ref<VOLeagueTemplate>> leagues;
    for (const auto& game : templates.Games) {
        if (const auto league = engine::RefCast<VOLeagueTemplate>(game))
            leagues.push_back(league);
    }
    return leagues;
}

engine::Ref<VOLeagueTemplate> GetUserLeagueTemplate(const model::Club& club)
{
    return core::FindById(LeaguesOf(*club.Templates), club.User->LeagueInfo->CurrentLeague);
}

bool HasMatchLeft(const model::Club& club, const VOLeagueTemplate& league)
{
    const VOUserLeagueInfo& run = *club.User->LeagueInfo;
    const auto waiting = std::ranges::count_if(club.Results,
        [&](const auto& result) { return !result->IsCollected && result->GameTemplateId == league.Id; });
    return run.CurrentLeague == league.Id && run.PlayedGames + waiting < league.MaxGames;
}

std::vector<std::pair<LeagueThresholdType, VOLeagueThreshold>> SortedThresholds(
    const VOLeagueTemplate& league)
{
    std::vector<std::pair<LeagueThresholdType, VOLeagueThreshold>> sorted(
        league.Thresholds.begin(), league.Thresholds.end());
    std::ranges::stable_sort(sorted, {}, [](const auto& threshold) { return threshold.second.Points; });
    return sorted;
}

std::optional<LeagueThresholdType> DecideLeague(const VOLeagueTemplate& league, const VOUserLeagueInfo& run)
{
    const int most = run.Points + (league.MaxGames - run.PlayedGames) * kPointsForWin;
    LeagueThresholdType outcome = LeagueThresholdType::Hold;
    for (const auto& [type, threshold] : SortedThresholds(league)) {
        if (run.Points >= threshold.Points)
            outcome = type;
        else if (most >= threshold.Points)
            return std::nullopt;
    }
    return outcome;
}

const engine::Table EndLeagueCommand::kTable = model::DescribeChange<EndLeagueCommand>(
    "endLeague", {{"action_params", &EndLeagueCommand::ActionParams}});

void EndLeagueCommand::Apply(model::Club& club)
{
    VOUserLeagueInfo& run = *club.User->LeagueInfo;
    const engine::Ref<VOLeagueTemplate> league = GetUserLeagueTemplate(club);
    const std::optional<LeagueThresholdType> outcome = DecideLeague(*league, run);
    if (!outcome)
        throw engine::Error("the run is not decided yet");

    triggers::Actions rewards;
    for (const auto& [type, threshold] : SortedThresholds(*league)) {
        if (run.Points >= threshold.Points)
            rewards.insert(rewards.end(), threshold.Rewards.begin(), threshold.Rewards.end());
    }
    triggers::RunActions(club, rewards, ActionParams);

    run = {.CurrentLeague = league->Id};
    for (const engine::Ref<VOLeagueTemplate>& next : LeaguesOf(*club.Templates)) {
        if (next->League == league->League + StepAfter(*outcome))
            run.CurrentLeague = next->Id;
    }
    club.Tell(LeagueEndedMessage{&club, *outcome});
}

}
