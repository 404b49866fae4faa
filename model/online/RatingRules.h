#pragma once

#include "model/match_flow/VOElo.h"

namespace online {

// Returns by how much one match changes a rating, by the Glicko-2 method with the match as one period. The
// score is 1 for a win, 0.5 for a draw and 0 for a loss.
match_flow::VOEloChange RatingChange(
    const match_flow::VOEloChange& own, const match_flow::VOEloChange& opponent, double score);

}
