#pragma once

#include "server/relay/StoredMatch.h"

#include <array>

namespace server {

class Store;

// How an online match has ended.
struct Verdict {
    std::array<int, 2> Goals{};
    std::optional<int> AtFault; // the side that has lost without the whistle

    static Verdict Against(int side); // It loses 0:2.
};

// Leaves a result with each of the two clubs that still exists, and marks the match as decided.
void StoreResults(Store& store, const StoredMatch& match, const Verdict& verdict);

}
