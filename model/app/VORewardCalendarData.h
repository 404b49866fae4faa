#pragma once

#include "engine/base/Values.h"

namespace app {

// The player's month in the reward calendar.
struct VORewardCalendarData {
    int LoginDays = 0; // days he came, counted from 1
    int Month = 0; // 1 to 12
    bool RewardCollectible = false; // today's waits

    static const engine::Table kTable;
};

}
