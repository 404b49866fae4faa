#pragma once

#include "model/Club.h"

namespace match_flow {

// Sets how many matches the club has played against the computer today. From the day's cap on, the computer
// does not step in during a search.
struct SetOfflineGamesDebugCommand {
    static constexpr bool kForDevelopers = true;

    int Count = 0;

    void Apply(model::Club& club);
    static const engine::Table kTable;
};

}
