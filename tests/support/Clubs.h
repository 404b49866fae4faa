#pragma once

#include "model/Change.h"
#include "model/club/VOPlayer.h"
#include "model/match_flow/ResultChanges.h"

#include <gtest/gtest.h>

namespace test {

// Returns the club that everybody begins with, on the real templates, for tests of rules that need no game.
// Its first six footballers are the lineup; the first and the seventh keep goal.
model::Club NewClub();

inline club::VOPlayer& Footballer(const model::Club& club, size_t index)
{
    return *club.User->Players.at(index);
}

void Wait(model::Club& club, int64_t seconds);
void RaiseLevel(model::Club& club); // by one, with the experience for it

// Returns the report of a new match that the lineup has played at home.
match_flow::CreateOfflineGameResultCommand ReportOf(
    const model::Club& club, const core::MongoId& gameTemplate, int goals, int opponentGoals);

// Pays for the change and applies it.
template <class C>
C Make(model::Club& club, C change)
{
    model::Make(change, club);
    return change;
}

template <class C>
void ExpectRefused(model::Club& club, const C& change)
{
    const std::string before = engine::ToJson(*club.User);
    EXPECT_THROW(Make(club, change), engine::Error) << C::kTable.Name << engine::ToJson(change);
    EXPECT_EQ(engine::ToJson(*club.User), before) << C::kTable.Name;
}

}
