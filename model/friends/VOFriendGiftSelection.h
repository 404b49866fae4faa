#pragma once

#include "engine/base/Values.h"
#include "model/core/MongoId.h"

#include <string>
#include <vector>

namespace friends {

// Products of which the player may take one.
struct VOFriendGiftSelection {
    core::MongoId Id;
    std::vector<std::string> ProductIds;
    int Level = 0;

    static const engine::Table kTable;
};

}
