#pragma once

#include "model/match_flow/VOGame.h"
#include "model/online/RelayEventStruct.h"

#include <cstdint>
#include <vector>

namespace match_flow {

inline constexpr int kReplaysOfClub = 20; // The server keeps so many of each club's newest.

// A decided online match, as the server has kept it.
struct VOReplay : VOGame {
    int64_t StartTime = 0; // unix seconds
    std::vector<online::RelayEventStruct> Events; // in the order in which they came; a list leaves them out

    static const engine::Table kTable;
};

}
