#pragma once

#include "engine/base/Values.h"

#include <vector>

namespace match_flow {

// A change of a rating, or what it was at some moment.
struct VOEloChange {
    float Rating = 0;
    float RatingVolatility = 0;
    float RatingDeviation = 0;

    static const engine::Table kTable;
};

// The player's rating and record in matches of one template.
struct VOElo {
    float Rating = 0;
    float RatingDeviation = 0;
    float RatingVolatility = 0;
    int MatchesWon = 0;
    int MatchesLost = 0;
    int MatchesTotal = 0;
    std::vector<VOEloChange> LastOpponents;

    static const engine::Table kTable;
};

}
