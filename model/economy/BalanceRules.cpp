#include "model/economy/BalanceRules.h"

#include "engine/base/Json.h"
#include "engine/base/Table.h"
#include "engine/base/Text.h"
#include "model/Club.h"

#include <algorithm>
#include <limits>

namespace economy {
namespace {

int64_t CapOf(const model::Club& club, Currency currency)
{
    if (currency == Currency::Friend_point)
        return std::max<int64_t>(0, engine::ToInt64(club.Templates->Constant("friend_booster_price")));
    return Balance::kMost;
}

bool IsPayable(const Price& price)
{
    return price.Products.empty() && price.Count >= 0
        && std::ranges::none_of(price.Parts, [](const VOPrice& part) { return part.Amount < 0; });
}

}

int64_t BalanceOf(const model::Club& club, Currency currency)
{
    const auto& amounts = club.User->Balance.Amounts;
    const auto found = amounts.find(currency);
    return found == amounts.end() ? 0 : std::min(found->second, CapOf(club, currency));
}

void ChangeBalance(model::Club& club, Currency currency, int64_t difference)
{
    const int64_t from = BalanceOf(club, currency);
    const int64_t to = from + std::clamp(difference, -from, CapOf(club, currency) - from);
    club.User->Balance.Amounts[currency] = to;
    club.Tell(CurrencyChangedMessage{&club, currency, from, to});
    club.Tell(BalanceChanged{&club});
}

std::optional<VOPrice> FindShortage(const model::Club& club, const Price& price)
{
    std::map<Currency, int64_t> asked;
    for (const VOPrice& part : price.Totals()) {
        const int64_t sum = asked[part.Currency] += part.Amount;
        if (sum > BalanceOf(club, part.Currency))
            return VOPrice{part.Currency, sum};
    }
    return std::nullopt;
}

PaymentFailure CheckPrice(const model::Club& club, const Price& price)
{
    if (!IsPayable(price))
        return PaymentFailure::Invalid;
    if (price.Parts.empty())
        return PaymentFailure::NoPriceSelected;
    if (club.User->CurrentLevel < price.MinLevel)
        return PaymentFailure::Level;
    if (const std::optional<VOPrice> shortage = FindShortage(club, price))
        return shortage->Currency == Currency::Premium ? PaymentFailure::BalancePremium
                                                       : PaymentFailure::Balance;
    return PaymentFailure::None;
}

int GetMaxPossibleBuyAmount(const model::Club& club, const Price& price)
{
    if (!IsPayable(price))
        return 0;
    std::map<Currency, int64_t> asked;
    for (const VOPrice& part : price.Totals())
        asked[part.Currency] += part.Amount;
    int64_t most = std::numeric_limits<int>::max();
    for (const auto& [currency, amount] : asked) {
        if (amount > 0)
            most = std::min(most, BalanceOf(club, currency) / amount);
    }
    return static_cast<int>(most);
}

engine::JsonText Pay(model::Club& club, const Price& price)
{
    if (const PaymentFailure failure = CheckPrice(club, price); failure != PaymentFailure::None)
        throw engine::Error("this cannot be paid: " + engine::NameOf(failure));
    std::vector<int64_t> paid;
    for (const VOPrice& part : price.Totals()) {
        ChangeBalance(club, part.Currency, -part.Amount);
        paid.push_back(part.Amount);
    }
    return {price.Type == PriceType::Composite ? engine::ToJson(paid) : engine::ToJson(paid.front())};
}

bool HasBuyOption(const model::Club& club, const std::string& id)
{
    return static_cast<bool>(core::FindById(club.Templates->BuyOptions, id));
}

const VOPrice& GetBuyOption(const model::Club& club, const std::string& id)
{
    const engine::Ref<VOBuyOption> option = core::FindById(club.Templates->BuyOptions, id);
    if (!option)
        throw engine::Error("Unknown BuyOption " + id);
    return option->Price;
}

const engine::Table Paid::kTable = engine::Describe<Paid>("Paid", {{"price_payed", &Paid::PricePayed}});

const engine::Table PaymentResponse::kTable = engine::Describe<PaymentResponse>("PaymentResponse",
    {
        {"result", &PaymentResponse::Result},
        {"error_reason", &PaymentResponse::ErrorReason},
        {"exception", &PaymentResponse::Exception},
    });

}
