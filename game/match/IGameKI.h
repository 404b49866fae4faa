#pragma once

#include "match/actions/GameInput.h"

namespace match {

class Game;
struct GameTeam;

// Plans the turns of a side that nobody plays by hand: the computer opponent, a script or a recording.
class IGameKI {
public:
    virtual ~IGameKI() = default;

    // Is asked once a turn, when both sides have finished planning. The opponent's planner is asked last and
    // finds the player's plan in his footballers. The list is executed as it is, unchecked.
    virtual Actions CreateOpponentActions(Game& game, const GameTeam& side) = 0;
};

}
