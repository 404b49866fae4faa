#include "model/economy/ExchangeChanges.h"

#include "engine/base/Text.h"
#include "model/Change.h"
#include "model/triggers/UnlockRules.h"

namespace economy {

float ExchangeRate(const model::Club& club, Currency to)
{
    return club.Templates->Constant(
        to == Currency::Default ? "default_to_premium_factor" : "booster_points_to_premium_factor");
}

int64_t ExchangeGain(const model::Club& club, Currency to, int premium)
{
    return engine::ToInt64(static_cast<float>(premium) * ExchangeRate(club, to));
}

PaymentFailure CheckExchange(const model::Club& club, int premium)
{
    return IsFeatureUnlocked(club, triggers::UnlockableFeature::Bank) ? Paid::CheckAmount(premium)
                                                                      : PaymentFailure::Invalid;
}

const engine::Table ExchangeDiamondsRequest::kTable = model::DescribeChange<ExchangeDiamondsRequest, Paid>(
    "exchangeDiamonds", {{"diamond_amount", &ExchangeDiamondsRequest::DiamondAmount}});

void ExchangeDiamondsRequest::Apply(model::Club& club)
{
    ChangeBalance(club, Currency::Default, ExchangeGain(club, Currency::Default, DiamondAmount));
}

const engine::Table ExchangeBoosterPointsRequest::kTable =
    model::DescribeChange<ExchangeBoosterPointsRequest, Paid>(
        "exchangeBoosterPoints", {{"diamond_amount", &ExchangeBoosterPointsRequest::DiamondAmount}});

void ExchangeBoosterPointsRequest::Apply(model::Club& club)
{
    ChangeBalance(club, Currency::Booster_point, ExchangeGain(club, Currency::Booster_point, DiamondAmount));
}

}
