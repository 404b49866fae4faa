#pragma once

#include "engine/base/Enum.h"
#include "engine/base/Ref.h"
#include "engine/base/Values.h"
#include "model/core/MongoId.h"

#include <vector>

namespace club {

NAMED_ENUM(TeamFormation, Formation212, Formation221, Formation122, Formation311, Formation131, Formation113)

// One place in the lineup.
struct VOTeamSlot {
    int Position = 0;
    core::MongoId Id; // of the footballer; none while the place is empty

    static const engine::Table kTable;
};

// The player's lineup: six places, the goalkeeper's first.
struct VOTeam {
    std::vector<engine::Ref<VOTeamSlot>> Players;
    TeamFormation Formation{};

    static const engine::Table kTable;
};

}
