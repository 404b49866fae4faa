#include "model/club/VOUserLeagueInfo.h"

#include "engine/base/Table.h"

namespace club {

const engine::Table VOUserLeagueInfo::kTable = engine::Describe<VOUserLeagueInfo>("VOUserLeagueInfo",
    {
        {"league", &VOUserLeagueInfo::CurrentLeague},
        {"played_games", &VOUserLeagueInfo::PlayedGames},
        {"points", &VOUserLeagueInfo::Points},
        {"Results", &VOUserLeagueInfo::Results},
    });

}
