#pragma once

#include "match/Game.h"

#include <string>
#include <string_view>
#include <vector>

namespace match {

// All that is kept of a match. Whatever else happened in it follows from playing it again.
struct SavedMatch {
    core::MongoId UserId; // The player who saved it.
    engine::Ref<match_flow::VOGame> Record;
    std::vector<TurnRecord> Turns; // Those that were played to their end.

    static const engine::Table kTable;
};

// Returns the JSON text of a match as far as it has come.
std::string WriteMatch(const Game& game);
// Reads such a text, and throws for any other. The record that it returns is an offline one, because no
// opponent has to be waited for.
SavedMatch ReadMatch(std::string_view text);

// Returns a planner for either side that hands out the plans of these turns, and none after the last.
engine::Ref<IGameKI> MakeRecordedSide(std::vector<TurnRecord> turns);

}
