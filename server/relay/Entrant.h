#pragma once

#include "model/club/VOGameTeam.h"
#include "model/match_flow/VOGameTemplate.h"
#include "server/relay/StoredMatch.h"

namespace server {

class GameData;
class Store;

// A club that wants to play online, as the server's own record has it.
struct Entrant {
    std::string Obstacle; // why it may not play; the other fields are filled only when this is empty
    engine::Ref<match_flow::VOGameTemplate> Template;
    engine::Ref<club::VOGameTeam> Team;
    match_flow::VOEloChange Rating;
};

// With OwnLeague, the template of any league stands for the one in which the club plays.
enum class Entering { ThisTemplate, OwnLeague };
Entrant EntrantOf(Store& store, const GameData& data, const core::MongoId& club,
    const core::MongoId& templateId, Entering entering = Entering::ThisTemplate);

// Returns whether they are the same template, or leagues with the same rules.
bool HaveSameRules(const match_flow::VOGameTemplate& one, const match_flow::VOGameTemplate& other);
// Returns whether both may play, by the same rules, and no footballer's id stands in both line-ups.
bool CanMeet(const Entrant& home, const Entrant& away);

StoredMatch MatchBetween(const Entrant& home, const Entrant& away, const std::string& room); // not yet stored

}
