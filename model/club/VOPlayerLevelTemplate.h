#pragma once

#include "engine/base/Values.h"
#include "model/core/MongoId.h"

#include <string>
#include <vector>

namespace club {

// One level that footballers can reach.
struct VOPlayerLevelTemplate {
    core::MongoId Id;
    int Level = 0;
    int NeededXp = 0; // in total
    int StatPointGain = 0;

    static const engine::Table kTable;
};

// The names that new footballers get. They are the same in all languages.
struct VOPlayerNames {
    std::vector<std::string> FirstNames;
    std::vector<std::string> LastNames;

    static const engine::Table kTable;
};

}
