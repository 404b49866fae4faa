#include "model/match_flow/VOElo.h"

#include "engine/base/Table.h"

namespace match_flow {

const engine::Table VOEloChange::kTable = engine::Describe<VOEloChange>("VOEloChange",
    {
        {"rating", &VOEloChange::Rating},
        {"rating_volatility", &VOEloChange::RatingVolatility},
        {"rating_deviation", &VOEloChange::RatingDeviation},
    });

const engine::Table VOElo::kTable = engine::Describe<VOElo>("VOElo",
    {
        {"rating", &VOElo::Rating},
        {"rating_deviation", &VOElo::RatingDeviation},
        {"rating_volatility", &VOElo::RatingVolatility},
        {"won", &VOElo::MatchesWon},
        {"lost", &VOElo::MatchesLost},
        {"matches_total", &VOElo::MatchesTotal},
        {"last_opponents", &VOElo::LastOpponents},
    });

}
