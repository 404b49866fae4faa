#include "model/club/VOTeam.h"

#include "engine/base/Table.h"

namespace club {

const engine::Table VOTeamSlot::kTable = engine::Describe<VOTeamSlot>("VOTeamSlot",
    {
        {"Position", &VOTeamSlot::Position},
        {"Id", &VOTeamSlot::Id},
    });

const engine::Table VOTeam::kTable = engine::Describe<VOTeam>("VOTeam",
    {
        {"Players", &VOTeam::Players},
        {"Formation", &VOTeam::Formation},
    });

}
