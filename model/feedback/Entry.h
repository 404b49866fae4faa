#pragma once

#include "engine/base/Values.h"
#include "model/core/EpochTime.h"

#include <string>

namespace feedback {

// One event of the player's history.
struct Entry {
    core::EpochTime Time;
    std::string Type;
    engine::JsonText JsonData; // read by whoever writes entries of this type

    static const engine::Table kTable;
};

}
