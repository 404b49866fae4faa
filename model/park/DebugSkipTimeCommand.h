#pragma once

#include "model/Club.h"

namespace park {

// Lets the server believe that the player's last day lies so far back, so that the next tick may bring a new
// one. Cash box, stamina and deadlines do not move.
struct DebugSkipTimeCommand {
    static constexpr bool kForDevelopers = true;
    static constexpr int kFewestMinutes = 1, kMostMinutes = 1440;

    double TimeToSkip = 0; // seconds

    void Apply(model::Club&) { }
    static const engine::Table kTable;
};

}
