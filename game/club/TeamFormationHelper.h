#pragma once

#include "model/club/VOTeam.h"
#include "world/Cell.h"

#include <vector>

namespace club {

struct TeamFormationHelper {
    // Returns the six cells on which one side stands at the kick-off, the goalkeeper's first. All formations
    // stand like Formation212; a value that is no formation throws.
    static std::vector<world::Cell> GetIngamePositions(TeamFormation formation, bool homeTeam);
};

}
