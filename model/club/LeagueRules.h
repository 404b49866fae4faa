#pragma once

#include "model/Club.h"
#include "model/club/VOLeagueTemplate.h"
#include "model/club/VOUserLeagueInfo.h"
#include "model/net/TransferData.h"

#include <optional>
#include <utility>
#include <vector>

namespace club {

inline constexpr int kPointsForWin = 3;
inline constexpr int kPointsForDraw = 1;

struct LeagueEndedMessage : core::MessageBase {
    LeagueThresholdType ThresholdType;
};

std::vector<engine::Ref<VOLeagueTemplate>> LeaguesOf(const model::Templates& templates);
engine::Ref<VOLeagueTemplate> GetUserLeagueTemplate(const model::Club& club); // empty when there is none

// Returns whether the club plays in this league and its run has a match left. Matches whose results still
// wait count as played.
bool HasMatchLeft(const model::Club& club, const VOLeagueTemplate& league);

// Returns the thresholds, those with the fewest points first.
std::vector<std::pair<LeagueThresholdType, VOLeagueThreshold>> SortedThresholds(
    const VOLeagueTemplate& league);

// Returns how the run ends; none while the remaining matches can still reach another threshold.
std::optional<LeagueThresholdType> DecideLeague(const VOLeagueTemplate& league, const VOUserLeagueInfo& run);

// Ends a run that is decided: every threshold that it has reached pays, the club moves up or down, and a new
// run begins.
struct EndLeagueCommand {
    std::vector<net::TransferData> ActionParams;

    void Apply(model::Club& club);
    static const engine::Table kTable;
};

}
