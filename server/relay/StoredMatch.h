#pragma once

#include "model/match_flow/GameResult.h"
#include "model/match_flow/VOElo.h"
#include "model/match_flow/VOGame.h"
#include "model/online/RelayEventStruct.h"

#include <optional>
#include <string>
#include <vector>

namespace server {

class Database;

// The sides of an online match are numbered: 0 is at home and has created the room, 1 is away.
inline int OtherSide(int side) { return 1 - side; }

struct MatchSide {
    core::MongoId TemplateId; // In a league it is the club's own.
    match_flow::VOEloChange Rating; // before the match
    int Acknowledged = 0; // the id of its newest event that the other side has acknowledged
    bool HasReported = false;
    match_flow::XpList Experience; // from its report, if that was sound
    bool IsGone = false;
    bool FellSilent = false; // It was inactive when it went.

    static const engine::Table kTable;
};

// What the verdict needs to know beside the events.
struct MatchState {
    std::vector<MatchSide> Sides;
    std::optional<int> FirstToForfeit; // the side that gave up or broke the rules of events
    std::optional<int> FirstToEnd; // the side that did so, was gone or late, or reported an end

    static const engine::Table kTable;
};

// A row of the table online_matches. A void match is deleted; a decided one stays, with its events.
struct StoredMatch {
    std::string Room;
    std::string Rules; // kRulesVersion
    engine::Ref<match_flow::VOGame> Record; // with the template of the home side
    MatchState State;

    const core::MongoId& ClubOf(int side) const { return Record->Teams.at(side)->UserId; }
    std::optional<int> SideOf(const core::MongoId& club) const;
    engine::Ref<match_flow::VOGame> RecordFor(int side) const; // with that side's template

    void Insert(Database& tables) const;
    void SaveState(Database& tables) const;
    void AddEvent(Database& tables, int side, const online::RelayEventStruct& event) const;
    std::vector<online::RelayEventStruct> Events(Database& tables) const; // in the order in which they came
    void MarkDecided(Database& tables) const;
    void Delete(Database& tables) const;

    static std::vector<StoredMatch> AllUndecided(Database& tables);
    // Returns the other club of the club's newest decided match, or none.
    static core::MongoId LastOpponentOf(Database& tables, const core::MongoId& club);
    // Returns whether a kept match of the two was decided after a turn had been played.
    static bool HaveFinishedOne(Database& tables, const core::MongoId& one, const core::MongoId& other);
};

}
