#include "match_flow/search/OpponentSearch.h"

#include "engine/base/Text.h"
#include "model/app/StatisticRules.h"
#include "model/match_flow/VOGameTemplate.h"

#include <algorithm>
#include <random>

namespace match_flow {
namespace {

constexpr float kMostJitter = 3; // seconds
constexpr float kShortestSearch = 2; // So many seconds the player has to read the rules or to cancel.

// The jitter keeps two games from searching in step. It is never longer than the wait itself.
float DrawWait(const model::Club& club)
{
    const float wait = club.Templates->Constant("matchmaking_cycle_wait_time");
    const float jitter = std::clamp(wait, 0.0F, kMostJitter);
    std::random_device random;
    return wait + std::uniform_real_distribution(-jitter, jitter)(random);
}

}

bool OpponentSearch::Advance(const model::Club& club, float seconds)
{
    _searched += seconds;
    _untilNextCycle -= seconds;
    if (_untilNextCycle > 0)
        return false;
    _untilNextCycle = DrawWait(club);
    return _cycle++ > CyclesBeforeComputer(club) && _searched >= kShortestSearch
        && app::GetStatValue(club, "offline_games_daily")
        < club.Templates->Constant("offline_ranked_games_cap");
}

// A league search first widens its range of ratings as far as it may.
int OpponentSearch::CyclesBeforeComputer(const model::Club& club) const
{
    const auto constant = [&](const char* name) { return club.Templates->Constant(name); };
    const int today = engine::ToInt32(app::GetStatValue(club, "offline_games_for_mm_daily"));
    if (GameTemplate->Type != GameType::League)
        return engine::ToInt32(constant("matchmaking_quickmatch_offline_cycles")) + today;
    const float widening =
        2 * constant("matchmaking_elo_range") / constant("matchmaking_elo_range_increase") + 1;
    return engine::ToInt32(widening)
        + engine::ToInt32(constant("matchmaking_league_offline_additional_cycles")) + today;
}

}
