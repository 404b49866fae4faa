#pragma once

#include "model/Club.h"

namespace server {

class GameData;

// A club as the server keeps it: the record that its player gets, and what only the server needs.
struct Club : model::Club {
    int64_t LastDay = 0; // on which he came last, counted from 1970
    int64_t LastChange = 0; // the time of his newest change, in unix seconds
    int64_t LastTick = 0; // when his game last polled the server, in unix seconds
    int64_t DaysAway = 0; // the longest absence that a tick has ended since his last login
    std::vector<core::MongoId> FetchedNews;
    // These two are about the present request and are not stored.
    size_t Unpaid = 0; // purchases for which it had too little
    bool HasHeardNews = false; // in the answer to a tick

    static const engine::Table kTable;
};

// Returns the club that everybody begins with. Names and looks of the footballers differ.
Club NewClub(const GameData& data);

// Returns how many days have begun since the player came last. For a new club it is 0.
int64_t DaysSinceLastVisit(const Club& club);

// Returns whether a later day has begun since the player came last, and then brings what each day brings.
bool BeginDay(Club& club);

// Returns whether the club was played by a clock that ran more than a day ahead. Then whatever has happened
// after the present is dated to the present, and today counts as begun. What is meant to lie ahead stays.
bool ReturnFromFuture(Club& club);

}
