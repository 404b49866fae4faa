#pragma once

#include "engine/base/Values.h"
#include "model/core/MongoId.h"

namespace tasks {

// How far the player is with one achievement.
struct VOUserAchievementProgress {
    core::MongoId Id;
    int Level = 0; // the highest finished one, counted from 0

    static const engine::Table kTable;
};

}
