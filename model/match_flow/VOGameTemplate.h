#pragma once

#include "engine/base/Enum.h"
#include "engine/base/Ref.h"
#include "model/core/MongoId.h"
#include "model/economy/Price.h"
#include "model/match_flow/GameType.h"
#include "model/triggers/VOAction.h"

#include <string>
#include <vector>

namespace match_flow {

// A kind of match that can be played. Its "type" chooses the class that it is read as.
struct VOGameTemplate {
    virtual ~VOGameTemplate() = default;

    core::MongoId Id;
    GameType Type{};
    std::string LobbyName;
    int RequiredGoals = 0; // The first side with so many goals wins; 0 means no limit.
    int GameTime = 0; // Turns; 0 means no limit.
    int TurnTime = 0; // Seconds to plan a turn; 0 means no limit.
    // The stake, which is paid when the result is collected. A match without one is free.
    economy::Price Price = economy::VOPrice();
    std::vector<triggers::VOActionWithChance> WinRewards;
    std::vector<triggers::VOActionWithChance> ParticipationRewards;
    float XpFactor = 0;

    // These return keys of texts.
    std::string NameKey() const { return Id.Value() + "_name"; }
    std::string RulesKey() const { return Id.Value() + "_rules"; }

    static const engine::Table* ClassFor(const engine::JsonValue& json);
    static const engine::Table kTable;
};

// A training match.
struct VOOfflineTemplate : VOGameTemplate {
    static const engine::Table kTable;
};

// A quick match.
struct VOMatchTemplate : VOGameTemplate {
    int RequiredMatchesWon = 0; // Each time so many are won, the extra reward is earned.
    engine::Ref<triggers::VOAction> MatchesWonReward; // May be empty.
    int AiDifficultyOffset = 0;

    static const engine::Table kTable;
};

}
