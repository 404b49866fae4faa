#pragma once

#include "model/Club.h"
#include "model/triggers/VOAction.h"

#include <cstdint>
#include <vector>

namespace comeback {

// What welcomes a player who has stayed away for so many days.
struct VOLoginRewardTemplate {
    int Id = 0;
    int DaysNotPlayed = 0;
    triggers::Actions Rewards;

    static const engine::Table kTable;
};
using ILoginRewardTemplate = VOLoginRewardTemplate;

struct GetLoginRewardTemplatesResponse {
    std::vector<engine::Ref<VOLoginRewardTemplate>> Templates;

    static const engine::Table kTable;
};

bool IsLoginRewardWaiting(const model::Club& club);
// Returns the rewards of the templates that wait, in the record's order. An id without a template is skipped.
triggers::Actions WaitingLoginRewards(const model::Club& club);
// Lets the highest template for such an absence wait, unless a higher one waits already. The server does
// this.
void OfferLoginReward(model::Club& club, int64_t daysAway);

// Takes the rewards that wait.
struct FetchLoginRewardCommand {
    triggers::ActionParams ActionParams;

    void Apply(model::Club& club);
    static const engine::Table kTable;
};

// Tells the server that the game was paused or resumed. It alters nothing, because the server counts the days
// by logins and ticks.
struct UpdateLoginRewardCommand {
    void Apply(model::Club&) { }
    static const engine::Table kTable;
};

}
