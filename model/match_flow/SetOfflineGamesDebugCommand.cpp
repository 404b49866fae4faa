#include "model/match_flow/SetOfflineGamesDebugCommand.h"

#include "model/Change.h"
#include "model/app/StatisticRules.h"

namespace match_flow {

const engine::Table SetOfflineGamesDebugCommand::kTable = model::DescribeChange<SetOfflineGamesDebugCommand>(
    "debugSetOfflineGames", {{"count", &SetOfflineGamesDebugCommand::Count}});

void SetOfflineGamesDebugCommand::Apply(model::Club& club)
{
    if (Count < 0)
        throw engine::Error("nobody plays fewer matches than none");
    app::SetStat(club, "offline_games_daily", static_cast<float>(Count));
}

}
