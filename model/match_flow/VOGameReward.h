#pragma once

#include "model/core/MongoId.h"
#include "model/match_flow/GameResult.h"
#include "model/match_flow/VOElo.h"

#include <vector>

namespace match_flow {

// The result of a match that counts, as the server keeps it for one of the two clubs.
struct VOGameReward {
    bool IsDraw() const { return Result == match_flow::Result::Draw; }
    bool IsWon() const { return !IsDraw() && (Result == match_flow::Result::HomeWin) == IsHomeTeam; }

    core::MongoId Id; // Against the computer it is that of the match; an online result has its own.
    core::MongoId GameId;
    core::MongoId GameTemplateId;
    match_flow::Result Result{};
    bool IsHomeTeam = false;
    std::vector<core::MongoId> UsedPlayerIds;
    XpList BonusPlayerXp;
    VOEloChange OpponentElo;
    VOEloChange OwnEloChange; // The computer has no rating, so a match against it changes none.
    int ScoredGoals = 0;
    int OpponentGoals = 0;
    bool IsOfflineGame = false;
    bool UserLeft = false;
    bool IsCollected = false; // A collected result stays, so that a repeated report does not pay again.

    static const engine::Table kTable;
};

}
