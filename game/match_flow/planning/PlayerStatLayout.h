#pragma once

#include "engine/canvas/Box.h"

#include <vector>

namespace match_flow {

// One place where the panel with a footballer's stats could stand.
struct PlayerStatSlot {
    engine::Box Area;
    int Priority = 0; // Higher is better.
};

// The places of one panel, the best first. There is at least one.
using PlayerStatSlotCollection = std::vector<PlayerStatSlot>;

// Chooses one slot for each panel, so that panels cover each other and the obstacles as little as possible.
// Four orders of choosing are tried, and the best result wins. Returns the slots' indices.
std::vector<size_t> AssignStatSlots(
    const std::vector<PlayerStatSlotCollection>& labels, const std::vector<engine::Box>& obstacles);

}
