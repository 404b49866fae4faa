#include "model/match_flow/GameResult.h"

#include "engine/base/Table.h"
#include "engine/base/Text.h"
#include "model/Templates.h"
#include "model/core/EncodingUtils.h"

#include <algorithm>

namespace match_flow {

const engine::Table GameResult::kTable = engine::Describe<GameResult>("GameResult",
    {
        {"game_id", &GameResult::GameId},
        {"checksum", &GameResult::Checksum},
        {"player_xp", &GameResult::PlayerXp},
        {"user_left", &GameResult::UserLeft},
        {"result", &GameResult::Winner},
        {"user_goals", &GameResult::UserGoals},
    });

std::string ChecksumOf(const core::MongoId& gameId, Result winner)
{
    return core::EncodingUtils::GetMd5Sum(gameId.Value() + engine::ToLower(engine::NameOf(winner)));
}

std::string XpAmountKey(XpType type) { return "player_xp_amount_" + engine::ToLower(engine::NameOf(type)); }

std::string XpThresholdKey(XpType type)
{
    return "player_xp_threshold_" + engine::ToLower(engine::NameOf(type));
}

int GetPlayerBaseXp(const model::Templates& templates)
{
    return static_cast<int>(templates.Constant(kXpPerGameKey));
}

int CalcPlayerBonusXp(
    const model::Templates& templates, const std::optional<XpList>& list, const core::MongoId& playerId)
{
    if (!list)
        return 0;
    int xp = 0;
    for (const auto& [type, players] : *list) {
        const auto deeds = static_cast<int>(std::ranges::count(players, playerId));
        xp += deeds * static_cast<int>(templates.Constant(XpAmountKey(type)));
    }
    return xp;
}

}
