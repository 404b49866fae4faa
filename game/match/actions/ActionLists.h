#pragma once

#include "engine/base/Errors.h"
#include "match/actions/GameInput.h"

#include <string>
#include <string_view>

namespace match {

class Game;
struct GameTeam;

// A list of actions is broken, or asks for more than its side can do.
struct IllegalActions : engine::Error {
    using Error::Error;
};

// Returns the JSON text in which a side's plan travels and is kept.
std::string WriteActions(const Actions& actions);

// Reads such a text for the footballers of a match. The text comes from outside: when anything in it is
// unknown, too large or too deep, this throws IllegalActions.
Actions ReadActions(const Game& game, std::string_view text);

// Throws IllegalActions unless that side could have planned all of this by hand in the current turn.
void CheckActions(const Game& game, const GameTeam& sender, const Actions& actions);

// Reads the plan that a stranger's game has sent for that side, and checks it. Throws IllegalActions.
Actions ReadForeignPlan(const Game& game, const GameTeam& sender, std::string_view text);

}
