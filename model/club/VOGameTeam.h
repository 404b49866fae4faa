#pragma once

#include "model/club/VOEmblemInfo.h"
#include "model/club/VOPlayer.h"
#include "model/club/VOTeam.h"

#include <cstdint>
#include <string>
#include <vector>

namespace club {

// One side of a match.
struct VOGameTeam {
    core::MongoId UserId;
    std::string UserName;
    int Level = 0;
    int64_t Xp = 0;
    TeamFormation Formation{};
    engine::Ref<VOAvatar> TeamAvatar; // the kit
    engine::Ref<VOEmblemInfo> Emblem;
    std::vector<engine::Ref<VOPlayer>> Players; // in the order of the lineup, the goalkeeper first

    static const engine::Table kTable;
};

}
