/*
 * Turns the rules of matchmaking into filters for rooms, and a filter into a line for the log: a
 * search goes either by rating and template or by the user for whom a room is reserved.
 */
#include "online/RelayGameConst.h"

#include "core/GameConstants.h"
#include "engine/base/Text.h"

#include <fmt/format.h>

#include <cmath>

namespace online {

RelayLobby RelayGameConst::GetLobby(const std::string& name) { return {name, LobbyType::Filtered}; }

RoomFilter RelayGameConst::GetSqlFilterForMatchmaking(
    int baseElo, int waitedCycles, const std::string& gameTemplateName)
{
    static const float baseEloRange = core::Const::Get("matchmaking_elo_range");
    static const float eloRangeIncrease = core::Const::Get("matchmaking_elo_range_increase");
    // With a base range of 100 and an increase of 50, a rating of 1200 after 3 cycles looks from
    // 950 to 1450. Rounding goes outwards, so fractions do not narrow the range.
    const float range = baseEloRange + static_cast<float>(waitedCycles) * eloRangeIncrease;
    const auto middle = static_cast<float>(baseElo);
    return {.LowestRating = engine::ToInt32(std::floor(middle - range)),
        .HighestRating = engine::ToInt32(std::ceil(middle + range)),
        .Key = gameTemplateName};
}

RoomFilter RelayGameConst::GetSqlFilterForCustomGame(const core::MongoId& userId)
{
    return {.ReservedFor = userId};
}

std::string RelayGameConst::TextOf(const RoomFilter& filter)
{
    if (filter.ReservedFor)
        return fmt::format("{}='{}'", JOINING_USER_ID_PROPERTY_PUBLIC, filter.ReservedFor.Value());
    return fmt::format("{} BETWEEN {} AND {} AND {}='{}'", ELO_PROPERTY, filter.LowestRating,
        filter.HighestRating, GAME_TEMPLATE_PROPERTY, filter.Key);
}

}
