#pragma once

#include "model/club/VOGameTeam.h"

#include <vector>

namespace match_flow {

// What both sides of one match know before it begins.
struct VOGame {
    core::MongoId Id;
    core::MongoId GameTemplateId;
    std::vector<engine::Ref<club::VOGameTeam>> Teams; // The home side comes first.
    int RandomSeed = 0;
    bool IsOffline = false; // It is played against the computer.

    static const engine::Table kTable;
};

}
