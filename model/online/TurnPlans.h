#pragma once

#include "model/online/RelayEventStruct.h"

#include <string>
#include <vector>

namespace match_flow {
struct VOGame;
}

namespace online {

// The plans of one turn, as their sides have sent them. Nobody has checked them.
struct TurnPlans {
    std::string Home, Away;

    bool operator==(const TurnPlans&) const = default;
    static const engine::Table kTable;
};

// Returns the turns of a match from its stored events, up to the first number that is missing. A plan belongs
// to its sender's last TurnFinished. A side without a plan does nothing in that turn, but a last turn that
// lacks one is left out, because it was never executed. Events that fit nowhere are ignored.
std::vector<TurnPlans> PlansOfTurns(
    const match_flow::VOGame& record, const std::vector<RelayEventStruct>& events);

}
