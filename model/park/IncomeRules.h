#pragma once

#include "model/Club.h"
#include "model/economy/BalanceRules.h"

#include <optional>

namespace park {

// One step by which the cash box can be enlarged.
struct VOIncomeUpgradeTemplate {
    core::MongoId Id;
    economy::Price Price;
    int Stage = 0;
    int Bonus = 0; // So much more fits in.
    int MinLevel = 0;

    static const engine::Table kTable;
};

// The cash box has been emptied or enlarged.
struct IncomeChangedMessage : core::MessageBase { };

float GetCurrentIncomePerMinute(const model::Club& club);
// Returns what has gathered by whole minutes until `club.Now`. It lies between 0 and the size of the box.
int GetCurrentMoney(const model::Club& club);
// Returns 0 once the box is full, and nothing when it never fills.
std::optional<int64_t> SecondsUntilFull(const model::Club& club);

engine::Ref<VOIncomeUpgradeTemplate> GetNextUpgrade(const model::Club& club); // It is empty after the last.
bool IsUpgradeAvailable(const model::Club& club);

// Empties the cash box into the balance. The server computes the amount again.
struct CollectIncomeCommand {
    int CollectedMoney = 0;
    core::DateTime Timestamp;

    void Apply(model::Club& club);
    static const engine::Table kTable;
};

// Buys the next upgrade.
struct UpgradeIncomeRequest : economy::Paid {
    economy::PaymentFailure Check(const model::Club& club) const;
    economy::Price Price(const model::Club& club) const { return GetNextUpgrade(club)->Price; }
    void Apply(model::Club& club);
    static const engine::Table kTable;
};

}
