#pragma once

#include "engine/base/Values.h"
#include "model/core/EpochTime.h"

namespace park {

// The money that the club earns while the player is away.
struct VOIncome {
    int MaxMoney = 0; // more than this does not gather
    core::EpochTime LastCollectedTimestamp;
    int CurrentUpgradeStage = 0;

    static const engine::Table kTable;
};

}
