#include "model/match_flow/VOGameTemplate.h"

#include "engine/base/Json.h"
#include "engine/base/Table.h"
#include "model/club/VOLeagueTemplate.h"

namespace match_flow {

const engine::Table VOGameTemplate::kTable = engine::Describe<VOGameTemplate>("VOGameTemplate",
    {
        {"_id", &VOGameTemplate::Id},
        {"type", &VOGameTemplate::Type},
        {"lobby_name", &VOGameTemplate::LobbyName},
        {"required_goals", &VOGameTemplate::RequiredGoals},
        {"game_time", &VOGameTemplate::GameTime},
        {"turn_time", &VOGameTemplate::TurnTime},
        {"price", &VOGameTemplate::Price},
        {"win_rewards", &VOGameTemplate::WinRewards},
        {"participation_rewards", &VOGameTemplate::ParticipationRewards},
        {"xp_factor", &VOGameTemplate::XpFactor},
    });

const engine::Table VOOfflineTemplate::kTable =
    engine::Describe<VOOfflineTemplate, VOGameTemplate>("VOOfflineTemplate");

const engine::Table VOMatchTemplate::kTable =
    engine::Describe<VOMatchTemplate, VOGameTemplate>("VOMatchTemplate",
        {
            {"required_matches_won", &VOMatchTemplate::RequiredMatchesWon},
            {"matches_won_reward", &VOMatchTemplate::MatchesWonReward},
            {"ai_difficulty_offset", &VOMatchTemplate::AiDifficultyOffset},
        });

const engine::Table* VOGameTemplate::ClassFor(const engine::JsonValue& json)
{
    const engine::JsonValue type = json["type"];
    const std::string name(type.AsText(type.ToText()));
    switch (engine::ParseEnum<GameType>(name).value_or(GameType::Offline)) {
    case GameType::Offline:
        return &VOOfflineTemplate::kTable;
    case GameType::QuickMatch:
        return &VOMatchTemplate::kTable;
    case GameType::League:
        return &club::VOLeagueTemplate::kTable;
    }
    throw engine::JsonError("Received an IGameTemplate but there is no implementation: " + name);
}

}
