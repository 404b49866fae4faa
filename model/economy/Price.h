#pragma once

#include "engine/base/Enum.h"
#include "engine/base/Values.h"
#include "model/core/MongoId.h"
#include "model/economy/Currency.h"

#include <cstdint>
#include <vector>

namespace economy {

NAMED_ENUM(PriceType, Composite, Balance, Product)

// An amount of one currency.
struct VOPrice {
    economy::Currency Currency{};
    int64_t Amount = 0;
    int MinLevel = 0; // A club below this level may not pay it.

    VOPrice Times(int64_t count) const; // The amount stops growing far above any balance and never wraps.
    bool UserConfirmationRequired() const { return Currency == economy::Currency::Premium; }
    bool operator==(const VOPrice&) const = default;

    static const engine::Table kTable;
};

// A number of products. Data may name such a price, but nothing can be paid that way.
struct ProductPrice {
    core::MongoId ProductId;
    int Amount = 0;

    bool operator==(const ProductPrice&) const = default;
};

// What something costs: all of its parts, `Count` times. Most prices have one part.
//     return {Currency::Premium, 5};
//     return Price(item.Price).Times(amount);
struct Price {
    Price() = default;
    Price(const VOPrice& only);
    Price(economy::Currency currency, int64_t amount, int minLevel = 0);

    Price Times(int64_t count) const;
    std::vector<VOPrice> Totals() const; // Returns each part multiplied by the count, as popups list them.
    VOPrice First() const; // Returns the first of the totals, for places that show one amount.
    int64_t Sum() const; // Adds up the totals, whatever their currencies; 0 is free.
    bool UserConfirmationRequired() const;
    bool operator==(const Price&) const = default;

    PriceType Type = PriceType::Balance;
    std::vector<VOPrice> Parts;
    std::vector<ProductPrice> Products;
    int MinLevel = 0;
    int64_t Count = 1;
};

// The fixed price of a special action, under a readable name such as "extend_max_friends".
struct VOBuyOption {
    core::MongoId Id;
    VOPrice Price;

    static const engine::Table kTable;
};

}

// In JSON a price is an object with a "type", or a list of them. The count is never written.
template <>
struct engine::Form<economy::Price> {
    static bool Read(const JsonValue& json, economy::Price& price);
    static void Write(JsonWriter& json, const economy::Price& price);
};
