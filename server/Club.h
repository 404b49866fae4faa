#pragma once

#include "app/GetUserResponse.h"
#include "core/RandomRules.h"

namespace server {

class GameData;

// A club as the server keeps it: the record that its player gets, and what only the server needs.
struct Club {
    app::GetUserResponse User;
    int64_t LastDay = 0; // on which he came last, counted from 1970

    core::SynchronisedRandom Random; // goes on where the player's generator was after his last command

    static const engine::Table kTable;
};

// What everybody begins with. Names and looks of the footballers differ.
Club NewClub(const GameData& data);

// Whether a new day has begun since he came last. Then it brings what each day brings.
bool BeginDay(Club& club);

}
