#include "model/economy/BalanceRules.h"

#include "engine/base/Table.h"

#include <algorithm>

namespace economy {

const engine::Table Price::kTable = engine::Describe<Price>("Price",
    {
        {"currency", &Price::Currency},
        {"price", &Price::Amount},
        {"min_level", &Price::MinLevel},
    });

int BalanceOf(const model::Club& club, Currency currency)
{
    const auto found = club.User->Balance.find(engine::NameOf(currency));
    return found == club.User->Balance.end() ? 0 : static_cast<int>(found->second);
}

void ChangeBalance(model::Club& club, Currency currency, int difference)
{
    const int from = BalanceOf(club, currency);
    int to = from + difference;
    if (currency == Currency::Friend_point)
        to = std::min(to, static_cast<int>(club.Templates->Constant("friend_booster_price")));
    club.User->Balance[engine::NameOf(currency)] = to;
    club.Tell(CurrencyChangedMessage{&club, currency, from, to});
    club.Tell(BalanceChanged{&club});
}

PaymentFailure CheckPrice(const model::Club& club, const Price& price)
{
    if (price.Amount < 0)
        return PaymentFailure::Invalid; // a request from outside
    if (club.User->CurrentLevel < price.MinLevel)
        return PaymentFailure::Level;
    if (BalanceOf(club, price.Currency) < price.Amount)
        return price.Currency == Currency::Premium ? PaymentFailure::BalancePremium : PaymentFailure::Balance;
    return PaymentFailure::None;
}

int Pay(model::Club& club, const Price& price)
{
    if (const PaymentFailure failure = CheckPrice(club, price); failure != PaymentFailure::None)
        throw engine::Error("this cannot be paid: " + engine::NameOf(failure));
    ChangeBalance(club, price.Currency, -price.Amount);
    return price.Amount;
}

const engine::Table Paid::kTable = engine::Describe<Paid>("Paid", {{"price_payed", &Paid::PricePayed}});

const engine::Table PaymentResponse::kTable = engine::Describe<PaymentResponse>("PaymentResponse",
    {
        {"result", &PaymentResponse::Result},
        {"error_reason", &PaymentResponse::ErrorReason},
        {"exception", &PaymentResponse::Exception},
    });

}
