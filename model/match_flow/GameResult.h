#pragma once

#include "engine/base/Enum.h"
#include "engine/base/OrderedMap.h"
#include "model/core/MongoId.h"

#include <optional>
#include <string>
#include <vector>

namespace model {
struct Templates;
}

namespace match_flow {

NAMED_ENUM(Result, HomeWin, AwayWin, Draw)
NAMED_ENUM(XpType, Pass, Tackle, Goal, Save)

// The footballers who earned experience in a match, with one entry for each deed.
using XpList = engine::OrderedMap<XpType, std::vector<core::MongoId>>;

// The outcome of a match as one of its two sides sees it.
struct GameResult {
    core::MongoId GameId;
    std::string Checksum; // Anybody can compute it, so it proves nothing.
    std::optional<XpList> PlayerXp; // Of the user's footballers; none when they earned nothing.
    bool UserLeft = false; // The user surrendered.
    Result Winner{};
    int UserGoals = 0;

    static const engine::Table kTable;
};

std::string ChecksumOf(const core::MongoId& gameId, Result winner);

// These return the names of game constants: what one deed earns, and how many of them count in a match.
std::string XpAmountKey(XpType type);
std::string XpThresholdKey(XpType type);
inline constexpr const char* kXpPerGameKey = "player_xp_per_game";

// Both leave the factor of the match's template aside.
int GetPlayerBaseXp(const model::Templates& templates);
int CalcPlayerBonusXp(
    const model::Templates& templates, const std::optional<XpList>& list, const core::MongoId& playerId);

}
