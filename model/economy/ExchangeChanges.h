#pragma once

#include "model/economy/BalanceRules.h"

namespace economy {

// Returns how much of the default currency or of booster points the bank gives for one unit of premium
// currency.
float ExchangeRate(const model::Club& club, Currency to);
// Returns what the bank credits for so much premium currency. Fractions are lost.
int64_t ExchangeGain(const model::Club& club, Currency to, int premium);

// Returns None when the bank is open to the club and would take this amount.
PaymentFailure CheckExchange(const model::Club& club, int premium);

// The bank gives the default currency for premium currency.
struct ExchangeDiamondsRequest : Paid {
    int DiamondAmount = 0;

    PaymentFailure Check(const model::Club& club) const { return CheckExchange(club, DiamondAmount); }
    economy::Price Price(const model::Club&) const { return {Currency::Premium, DiamondAmount}; }
    void Apply(model::Club& club);
    static const engine::Table kTable;
};

// The bank gives booster points for premium currency.
struct ExchangeBoosterPointsRequest : Paid {
    int DiamondAmount = 0;

    PaymentFailure Check(const model::Club& club) const { return CheckExchange(club, DiamondAmount); }
    economy::Price Price(const model::Club&) const { return {Currency::Premium, DiamondAmount}; }
    void Apply(model::Club& club);
    static const engine::Table kTable;
};

}
