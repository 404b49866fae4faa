#pragma once

#include "engine/base/OrderedMap.h"
#include "model/match_flow/VOGameTemplate.h"
#include "model/triggers/VOAction.h"

#include <vector>

namespace club {

NAMED_ENUM(LeagueThresholdType, Champion, Promotion, Hold, Relegation)

// What a run of league matches earns from so many points on.
struct VOLeagueThreshold {
    int Points = 0;
    std::vector<engine::Ref<triggers::VOAction>> Rewards;

    static const engine::Table kTable;
};

// A league and its matches. There is no table of other clubs: the thresholds alone judge a run.
struct VOLeagueTemplate : match_flow::VOGameTemplate {
    int League = 0; // 1 is the highest
    engine::OrderedMap<LeagueThresholdType, VOLeagueThreshold> Thresholds;
    int MaxGames = 0; // of one run
    float IncomeFactor = 0;

    static const engine::Table kTable;
};

}
