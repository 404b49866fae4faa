#pragma once

#include "model/core/Message.h"
#include "model/economy/BalanceRules.h"
#include "model/products/VOProductTemplate.h"

#include <optional>

// What becomes of parts: enough of them make a product, missing ones can be paid for, and spare ones are
// milled to dust.
namespace products {

struct ProductConvertedMessage : core::MessageBase { };
struct ProductsDiscardedMessage : core::MessageBase { };

// Returns the product that parts of this kind make. It is empty when they are no parts or make nothing.
engine::Ref<VOProductTemplate> FindResultOf(const model::Club& club, const VOProductTemplate& part);

enum class PayWith { Dust, Premium };
// Returns what the parts cost that are missing for one result, or nothing when they cannot be had for that.
std::optional<economy::VOPrice> CalcPrice(
    const model::Club& club, const VOProductTemplate& part, PayWith means);

struct ConvertProductCommand {
    core::MongoId ProductId; // Of the part.
    int Factor = 1; // So many full sets are converted.
    core::MongoId ResultUserProductId;

    void Apply(model::Club& club);
    static const engine::Table kTable;
};

// Pays for what is missing of a set. The club gives the parts that it has and gets exactly one result.
struct CompleteConvertibleRequest : economy::Paid {
    core::MongoId ProductId; // Of the part.
    core::MongoId ResultUserProductId;
    bool UsePremium = false;

    economy::PaymentFailure Check(const model::Club& club) const;
    economy::Price Price(const model::Club& club) const;
    void Apply(model::Club& club);
    static const engine::Table kTable;
};

struct MillCraftableCommand {
    core::MongoId ProductId;
    int Amount = 1;

    void Apply(model::Club& club);
    static const engine::Table kTable;
};

// Throws away units of a product that allows it.
struct RemoveProductsCommand {
    core::MongoId ProductId;
    int Amount = 1;

    void Apply(model::Club& club);
    static const engine::Table kTable;
};

// Opens a product in the shop before its level. Its caller names the price, so it is only for developers.
struct UnlockProductRequest : economy::Paid {
    static constexpr bool kForDevelopers = true;

    economy::VOPrice Cost;
    core::MongoId ProductId;
    core::MongoId UserProductId;

    economy::Price Price(const model::Club&) const { return Cost; }
    void Apply(model::Club& club);
    static const engine::Table kTable;
};

}
