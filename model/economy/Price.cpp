#include "model/economy/Price.h"

#include "engine/base/Json.h"
#include "engine/base/Table.h"

#include <algorithm>

namespace economy {
namespace {

constexpr int64_t kBeyondAnyBalance = int64_t{1} << 48;

int64_t Multiply(int64_t a, int64_t b)
{
    int64_t product = 0;
    if (__builtin_mul_overflow(a, b, &product))
        return (a < 0) == (b < 0) ? kBeyondAnyBalance : -kBeyondAnyBalance;
    return std::clamp(product, -kBeyondAnyBalance, kBeyondAnyBalance);
}

// Adds the parts that `json` names to the price and returns their type.
PriceType ReadParts(const engine::JsonValue& json, Price& price)
{
    const auto readPart = [&](const engine::JsonValue& part) { ReadParts(part, price); };
    if (json.GetKind() == engine::JsonValue::Kind::List) {
        json.ForEachItem(readPart);
        return PriceType::Composite;
    }
    std::string name;
    if (json["type"])
        engine::ReadJson(json["type"], name);
    price.MinLevel = std::max(price.MinLevel, static_cast<int>(json["min_level"].AsInteger()));
    const std::optional<PriceType> type = engine::ParseEnum<PriceType>(name);
    if (type == PriceType::Composite) {
        json["prices"].ForEachItem(readPart);
    } else if (type == PriceType::Balance) {
        engine::ReadJson(json, price.Parts.emplace_back());
    } else if (type == PriceType::Product) {
        price.Products.push_back({json["product_id"].AsText(), static_cast<int>(json["amount"].AsInteger())});
    } else {
        throw engine::JsonError("could not create Price for price_type: " + name);
    }
    return *type;
}

void BeginPrice(engine::JsonWriter& json, PriceType type, int minLevel)
{
    json.BeginObject().Key("type").Value(type).Key("min_level").Integer(minLevel);
}

}

const engine::Table VOPrice::kTable = engine::Describe<VOPrice>("VOPrice",
    {
        {"currency", &VOPrice::Currency},
        {"price", &VOPrice::Amount},
        {"min_level", &VOPrice::MinLevel},
    });

const engine::Table VOBuyOption::kTable =
    engine::Describe<VOBuyOption>("VOBuyOption", {{"_id", &VOBuyOption::Id}, {"price", &VOBuyOption::Price}});

VOPrice VOPrice::Times(int64_t count) const { return {Currency, Multiply(Amount, count), MinLevel}; }

Price::Price(const VOPrice& only)
    : Parts{only}
    , MinLevel(only.MinLevel)
{
}

Price::Price(economy::Currency currency, int64_t amount, int minLevel)
    : Price(VOPrice{currency, amount, minLevel})
{
}

Price Price::Times(int64_t count) const
{
    Price more = *this;
    more.Count = Multiply(Count, count);
    return more;
}

std::vector<VOPrice> Price::Totals() const
{
    std::vector<VOPrice> totals;
    for (const VOPrice& part : Parts)
        totals.push_back(part.Times(Count));
    return totals;
}

VOPrice Price::First() const { return Parts.empty() ? VOPrice() : Parts.front().Times(Count); }

int64_t Price::Sum() const
{
    int64_t sum = 0;
    for (const VOPrice& part : Totals())
        sum += part.Amount;
    return sum;
}

bool Price::UserConfirmationRequired() const
{
    return !Products.empty() || std::ranges::any_of(Parts, &VOPrice::UserConfirmationRequired);
}

}

namespace engine {

bool Form<economy::Price>::Read(const JsonValue& json, economy::Price& price)
{
    if (json.GetKind() == JsonValue::Kind::Absent)
        return false; // A null leaves a record the price that it begins with.
    price = {};
    if (json.GetKind() >= JsonValue::Kind::List)
        price.Type = economy::ReadParts(json, price);
    return true;
}

void Form<economy::Price>::Write(JsonWriter& json, const economy::Price& price)
{
    using economy::PriceType;
    if (price.Parts.empty() && price.Products.empty()) {
        json.Null();
        return;
    }
    const bool composite = price.Type == PriceType::Composite;
    if (composite) {
        economy::BeginPrice(json, PriceType::Composite, price.MinLevel);
        json.Key("prices").BeginList();
    }
    for (const economy::VOPrice& part : price.Parts) {
        economy::BeginPrice(json, PriceType::Balance, part.MinLevel);
        json.Key("currency").Value(part.Currency).Key("price").Integer(part.Amount).EndObject();
    }
    for (const economy::ProductPrice& part : price.Products) {
        economy::BeginPrice(json, PriceType::Product, price.MinLevel);
        json.Key("product_id").Value(part.ProductId).Key("amount").Integer(part.Amount).EndObject();
    }
    if (composite)
        json.EndList().EndObject();
}

}
