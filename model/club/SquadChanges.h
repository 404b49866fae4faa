#pragma once

#include "model/Club.h"
#include "model/club/ClubMessages.h"
#include "model/club/VOPlayer.h"
#include "model/economy/BalanceRules.h"

namespace club {

// A footballer rises to the level that his experience gives him, and earns its stat points.
struct PlayerLevelUpCommand {
    core::MongoId PlayerId;
    int Level = 0;

    void Apply(model::Club& club);
    static const engine::Table kTable;
};

// A footballer spends stat points that he has earned.
struct RaisePlayerStatCommand {
    core::MongoId PlayerId;
    PlayerStat Stat{};
    int Amount = 0;

    void Apply(model::Club& club);
    static const engine::Table kTable;
};

// The footballer leaves the squad and the lineup, and the club gets what he is worth.
struct SellPlayerCommand {
    core::MongoId Id;

    void Apply(model::Club& club);
    static const engine::Table kTable;
};

// A young talent takes the place of a retired footballer, in the lineup too.
struct ExchangeWithTalentCommand {
    core::MongoId Id;
    core::MongoId NewPlayerId; // is made up when it is empty

    void Apply(model::Club& club);
    static const engine::Table kTable;
};

// A footballer takes a place in the lineup. Whoever had it takes his former place, or leaves the lineup.
struct UpdateTeamSlotCommand {
    int SlotId = 0;
    core::MongoId NewPlayerId;

    void Apply(model::Club& club);
    static const engine::Table kTable;
};

// Ten more matches of contract, and the manager's bonus.
struct IncreaseContractTimeRequest : economy::Paid {
    core::MongoId PlayerId;

    economy::PaymentFailure Check(const model::Club& club) const;
    economy::Price Price(const model::Club& club) const;
    void Apply(model::Club& club);
    static const engine::Table kTable;
};

// Ten more matches of career and contract, and the manager's bonus. It is dearer each time.
struct IncreaseMaxContractTimeRequest : economy::Paid {
    core::MongoId PlayerId;

    economy::PaymentFailure Check(const model::Club& club) const;
    economy::Price Price(const model::Club& club) const;
    void Apply(model::Club& club);
    static const engine::Table kTable;
};

// The footballer is fully rested at once.
struct RefillStaminaRequest : economy::Paid {
    core::MongoId PlayerId;

    economy::PaymentFailure Check(const model::Club& club) const;
    economy::Price Price(const model::Club& club) const;
    void Apply(model::Club& club);
    static const engine::Table kTable;
};

// For developers: everybody in the lineup gains experience.
struct GrantTeamXpDebugCommand {
    static constexpr bool kForDevelopers = true;

    int Xp = 0;

    void Apply(model::Club& club);
    static const engine::Table kTable;
};

// More places in the squad.
struct IncreasePlayerLimitRequest : economy::Paid {
    economy::Price Price(const model::Club& club) const;
    void Apply(model::Club& club);
    static const engine::Table kTable;
};

}
