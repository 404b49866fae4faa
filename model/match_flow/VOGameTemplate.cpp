#include "model/match_flow/VOGameTemplate.h"

#include "engine/base/ComputedField.h"
#include "engine/base/Json.h"
#include "engine/base/Log.h"
#include "model/club/VOLeagueTemplate.h"

namespace match_flow {
namespace {

std::string TypeNameOf(const VOGameTemplate& kind) { return engine::NameOf(kind.Type); }

}

const engine::Table VOGameTemplate::kTable = engine::Describe<VOGameTemplate>("VOGameTemplate",
    {
        {"_id", &VOGameTemplate::Id},
        {"lobby_name", &VOGameTemplate::LobbyName},
        {"required_goals", &VOGameTemplate::RequiredGoals},
        {"game_time", &VOGameTemplate::GameTime},
        {"turn_time", &VOGameTemplate::TurnTime},
        {"price", &VOGameTemplate::Price},
        {"win_rewards", &VOGameTemplate::WinRewards},
        {"participation_rewards", &VOGameTemplate::ParticipationRewards},
        {"xp_factor", &VOGameTemplate::XpFactor},
    });

// Its "type" is only written, because templates of an unknown type are read as this class too.
const engine::Table VOOfflineTemplate::kTable = engine::Describe<VOOfflineTemplate, VOGameTemplate>(
    "VOOfflineTemplate", {engine::ComputedField<VOOfflineTemplate, &TypeNameOf>("type")});

const engine::Table VOMatchTemplate::kTable =
    engine::Describe<VOMatchTemplate, VOGameTemplate>("VOMatchTemplate",
        {
            {"type", &VOMatchTemplate::Type},
            {"required_matches_won", &VOMatchTemplate::RequiredMatchesWon},
            {"matches_won_reward", &VOMatchTemplate::MatchesWonReward},
            {"ai_difficulty_offset", &VOMatchTemplate::AiDifficultyOffset},
        });

const engine::Table* VOGameTemplate::ClassFor(const engine::JsonValue& json)
{
    const engine::JsonValue type = json["type"];
    const std::string name(type.AsText(type.ToText()));
    const std::optional<GameType> known = engine::ParseEnum<GameType>(name);
    if (!known)
        engine::Log(
            engine::LogKind::Warning, "a match of the unknown type \"" + name + "\" is read as a training");
    switch (known.value_or(GameType::Offline)) {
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
