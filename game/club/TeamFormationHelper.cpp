#include "club/TeamFormationHelper.h"

namespace club {

std::vector<world::Cell> TeamFormationHelper::GetIngamePositions(TeamFormation formation, bool homeTeam)
{
    if (formation < TeamFormation::Formation212 || formation > TeamFormation::Formation113)
        throw engine::OutOfRange("formation: " + engine::NameOf(formation));
    const auto at = [](int x, int y) { return world::Cell::GetCell(x, y, 0); };
    if (homeTeam)
        return {at(42, 19), at(34, 26), at(49, 26), at(42, 34), at(34, 42), at(49, 42)};
    return {at(42, 60), at(36, 51), at(49, 51), at(42, 44), at(38, 37), at(46, 37)};
}

}
