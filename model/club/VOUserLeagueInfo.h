#pragma once

#include "engine/base/Values.h"
#include "model/core/MongoId.h"

#include <string>
#include <vector>

namespace club {

// How the club stands in its league.
struct VOUserLeagueInfo {
    core::MongoId CurrentLeague;
    int PlayedGames = 0;
    int Points = 0;
    std::vector<std::string> Results; // "2 : 1", own goals first, the oldest game first

    static const engine::Table kTable;
};

}
