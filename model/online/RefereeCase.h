#pragma once

#include "model/match_flow/VOGame.h"
#include "model/match_flow/VOGameTemplate.h"
#include "model/online/TurnPlans.h"

namespace online {

// What `touchline-match --judge` reads.
struct RefereeCase {
    engine::Ref<match_flow::VOGame> Record;
    engine::Ref<match_flow::VOGameTemplate> Template;
    std::vector<TurnPlans> Turns;

    static const engine::Table kTable;
};

NAMED_ENUM(Finding, Unfinished, Whistle, IllegalHomePlan, IllegalAwayPlan)

// What it prints.
struct RefereeAnswer {
    online::Finding Finding{};
    int HomeGoals = 0, AwayGoals = 0; // as far as the match was played

    static const engine::Table kTable;
};

}
