#include "model/club/VOLeagueTemplate.h"

#include "engine/base/Table.h"

namespace club {

const engine::Table VOLeagueThreshold::kTable = engine::Describe<VOLeagueThreshold>("VOLeagueThreshold",
    {
        {"points", &VOLeagueThreshold::Points},
        {"rewards", &VOLeagueThreshold::Rewards},
    });

const engine::Table VOLeagueTemplate::kTable =
    engine::Describe<VOLeagueTemplate, match_flow::VOGameTemplate>("VOLeagueTemplate",
        {
            {"type", &VOLeagueTemplate::Type},
            {"league", &VOLeagueTemplate::League},
            {"thresholds", &VOLeagueTemplate::Thresholds},
            {"max_games", &VOLeagueTemplate::MaxGames},
            {"income_factor", &VOLeagueTemplate::IncomeFactor},
        });

}
