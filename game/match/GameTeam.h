#pragma once

#include "engine/base/Enum.h"
#include "model/club/VOGameTeam.h"

#include <map>

namespace match {

// What a side has done in a match. A pass is completed when a team-mate gets the ball.
NAMED_ENUM(Deed, Pass, PassCompleted, Shot, Kickoff, Interception, TackleWon, TackleLost, Save, ThrowIn)

// One side of a running match.
struct GameTeam {
    engine::Ref<club::VOGameTeam> Data;
    bool IsHomeTeam = false;
    int Goals = 0;
    std::map<Deed, int> Deeds;

    const core::MongoId& UserId() const { return Data->UserId; }
    const std::string& Username() const { return Data->UserName; }
    club::TeamFormation Formation() const { return Data->Formation; }
    const std::vector<engine::Ref<club::VOPlayer>>& GetPlayers() const { return Data->Players; }

    static const engine::Table kTable; // Its JSON has the goals and the user's id, and nothing else.
};

}
