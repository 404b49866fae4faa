#pragma once

#include "model/Club.h"
#include "model/triggers/VOAction.h"

#include <vector>

namespace comeback {

// What the days of one month bring. The days are those on which the player comes, not those of the date.
struct VORewardCalendarTemplate {
    int Month = 0; // 1 to 12
    triggers::Actions Rewards; // from day 1 on
    engine::Ref<triggers::VOAction> DefaultReward; // for each day after those

    static const engine::Table kTable;
};
using IRewardCalendarTemplate = VORewardCalendarTemplate;

struct GetRewardCalendarTemplatesResponse {
    std::vector<engine::Ref<VORewardCalendarTemplate>> Templates;

    static const engine::Table kTable;
};

// Returns the template of the month that the club's calendar shows. It is empty when there is none.
engine::Ref<VORewardCalendarTemplate> GetCurrentMonth(const model::Club& club);
// Returns the reward of a day of that month. It is empty without a template and for a day below 1.
engine::Ref<triggers::VOAction> GetReward(const model::Club& club, int day);
bool IsCalendarRewardWaiting(const model::Club& club);

// Takes today's reward.
struct CollectCalendarRewardCommand {
    triggers::ActionParams ActionParams;

    void Apply(model::Club& club);
    static const engine::Table kTable;
};

}
