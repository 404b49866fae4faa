#pragma once

#include "engine/base/Enum.h"
#include "engine/base/Ref.h"
#include "engine/base/Values.h"
#include "model/club/VOAvatar.h"
#include "model/core/EpochTime.h"
#include "model/core/MongoId.h"

#include <map>
#include <string>

namespace club {

NAMED_ENUM(PlayerStat, Pace, Passing, Tackling, Shooting, Stamina, Catching, Diving, Kickout)
NAMED_ENUM(PlayerQuality, Bronze, Silver, Gold)
NAMED_ENUM(PlayerType, Player, Goalkeeper)

// A footballer of the squad. Screens and changes share one record, and only changes write to it.
struct VOPlayer {
    core::MongoId Id;
    club::PlayerType PlayerType{};
    club::PlayerQuality PlayerQuality{};
    std::string Name;
    int MaxContractTime = 0; // matches after which he retires
    int CurrentContractTime = 0; // matches that his contract covers
    int ContractMaxIncreaseCount = 0; // how often his career was prolonged
    int MatchesPlayed = 0;
    int Xp = 0;
    int Level = 0;
    int MaxLevel = 0;
    int CurrentStamina = 0; // 0 to Stats[Stamina]
    core::EpochTime LastStaminaRefill; // when the running regeneration began
    int AvailableStatPoints = 0; // earned and not yet spent
    std::map<PlayerStat, int> Stats;
    std::map<PlayerStat, int> StatLimits;
    engine::Ref<VOAvatar> Avatar;
    bool Unique = false; // a special footballer, shown with a star
    core::MongoId TemplateId; // of the product he was made from

    static const engine::Table kTable;
};

}
