#pragma once

#include "model/Club.h"
#include "model/club/VOGameTeam.h"

#include <vector>

// The lineup, and the items of the warehouse that make it ready for a match.
namespace club {

using Players = std::vector<engine::Ref<VOPlayer>>;

// Returns the footballers of the filled places, in their order.
Players GetTeamPlayers(const model::Club& club);
// Both are empty when there is none.
engine::Ref<VOTeamSlot> GetTeamSlot(const model::Club& club, const core::MongoId& player);
engine::Ref<VOTeamSlot> GetTeamSlot(const model::Club& club, int position);
bool IsLineupComplete(const model::Club& club);
// Returns whether he is a star of whom another copy plays. No star may stand in the lineup twice.
bool HasTwinInLineup(const model::Club& club, const VOPlayer& player);

// What keeps a footballer from playing.
enum class Obstacle { None, Retired, Contract, Stamina };
Obstacle ObstacleOf(const model::Club& club, const VOPlayer& player);

// Returns the sum of all stats but stamina.
int CalcTeamElo(const Players& players);

// Returns the club as one side of a match. It shares the records of the footballers.
engine::Ref<VOGameTeam> GameTeamOf(const model::Club& club);

struct ItemForPlayer {
    core::MongoId ProductId;
    core::MongoId PlayerId;
};

// These return one item of the warehouse for each footballer: the smallest drink or the longest contract of
// his quality. They return nothing when there is not enough for all.
std::vector<ItemForPlayer> ChooseDrinks(const model::Club& club, Players players);
std::vector<ItemForPlayer> ChooseContracts(const model::Club& club, Players players);

}
