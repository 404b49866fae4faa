#pragma once

#include "engine/base/Values.h"
#include "model/core/EpochTime.h"

#include <string>

namespace model {
struct Club;
}

namespace feedback {

// One event of the player's history.
struct Entry {
    core::EpochTime Time;
    std::string Type;
    engine::JsonText JsonData; // read by whoever writes entries of this type

    static const engine::Table kTable;
};

// Writes an entry of the present time into the diary, which keeps its newest 200.
void AddEntry(model::Club& club, const std::string& type, const std::string& json);

}
