#pragma once

#include "engine/base/Values.h"
#include "model/core/EpochTime.h"
#include "model/core/MongoId.h"

#include <string>

namespace products {

// How much of one product lies in the warehouse.
struct VOUserProduct {
    core::MongoId Id;
    std::string ProductId;
    int Count = 0;
    int XpCount = 0; // so many still give experience when used
    int BuyCount = 0; // bought and not sold again
    core::EpochTime LastUpdated;
    int ExtendedBuyCount = 0; // may be bought beyond the limit
    bool ManuallyUnlocked = false; // open before its level

    static const engine::Table kTable;
};

}
