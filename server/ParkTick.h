#pragma once

#include "model/park/ParkChanges.h"
#include "server/Method.h"

namespace server {

// Something that a subject has to tell a player in the answer to his game's tick, which comes every minute.
// It registers itself, and runs after the day has been brought up to date:
//     const TickNews kPayments([](Club& club, Call& call, park::ParkSimulationResponse& answer) { ... });
class TickNews {
public:
    using Teller = void (*)(Club& club, Call& call, park::ParkSimulationResponse& answer);

    explicit TickNews(Teller teller);
    TickNews(const TickNews&) = delete;
};

}
