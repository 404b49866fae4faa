#pragma once

#include "engine/base/Values.h"

#include <vector>

namespace app {

// What waits for a player who was away.
struct VOLoginRewardData {
    std::vector<int> TemplateIds;

    static const engine::Table kTable;
};

}
