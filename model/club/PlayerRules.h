#pragma once

#include "model/Club.h"
#include "model/club/VOPlayer.h"
#include "model/club/VOPlayerLevelTemplate.h"

#include <cstdint>

// The rules of the footballers outside a match: squad, stamina, contracts, levels and what they are worth.
namespace club {

// Throws for a footballer outside the squad.
engine::Ref<VOPlayer> PlayerOf(const model::Club& club, const core::MongoId& id);
void AddUserPlayer(model::Club& club, const engine::Ref<VOPlayer>& player); // throws when his id is in use
void RemoveUserPlayer(model::Club& club, const core::MongoId& id); // also from the lineup
bool PlayerLimitReached(const model::Club& club); // there are more footballers than places
// Returns whether a whole lineup remains without him.
bool MaySellPlayer(const model::Club& club, const VOPlayer& player);
int GetSellPrice(const VOPlayer& player); // in the default currency

int RoomToGrow(const VOPlayer& player, PlayerStat stat); // up to its limit; 0 for a stat that he lacks
void RaiseStat(model::Club& club, VOPlayer& player, PlayerStat stat, int amount);

int MaxStaminaOf(const VOPlayer& player);
float GetStaminaRegenTime(const model::Club& club, const core::EpochTime& time); // minutes a point, 1 or more

// The stamina of a footballer at some moment. His record has that of the last change which touched it.
struct Stamina {
    int Current = 0;
    core::EpochTime LastRefill; // when the running regeneration began
};
Stamina StaminaAt(const model::Club& club, const VOPlayer& player, const core::EpochTime& time);

// Writes into every record what has regenerated. A change calls it before it touches stamina, its maximum or
// the physio, so that game and server count from the same moments.
void UpdateAllPlayerStamina(model::Club& club);
void RefillStamina(model::Club& club, VOPlayer& player, int amount);
// Counts a match, which costs a point of stamina.
void IncreaseMatchesPlayed(model::Club& club, VOPlayer& player);

inline bool IsRetired(const VOPlayer& player) { return player.MatchesPlayed >= player.MaxContractTime; }
inline bool HasContract(const VOPlayer& player) { return player.MatchesPlayed < player.CurrentContractTime; }
// Adds so many matches and the manager's bonus, at most up to the end of his career.
void IncreaseCurrentContractTime(model::Club& club, VOPlayer& player, int matches);

// Both are empty when there is none.
engine::Ref<VOPlayerLevelTemplate> GetPlayerLevelTemplateByXp(const model::Templates& templates, int64_t xp);
engine::Ref<VOPlayerLevelTemplate> GetPlayerLevelTemplateByLevel(
    const model::Templates& templates, int level);
// Returns the level that his experience gives him; his present one when the table of levels has no answer.
int LevelEarnedBy(const model::Templates& templates, const VOPlayer& player);
bool HasHighestLevel(const model::Templates& templates, const VOPlayer& player); // XP is lost on him.
void GrantPlayerXp(model::Club& club, VOPlayer& player, int xp);

}
