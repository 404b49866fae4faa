#pragma once

#include "model/economy/BalanceRules.h"
#include "model/products/VOProductTemplate.h"

namespace economy {

NAMED_ENUM(ShopItemType, Reward, Product)
NAMED_ENUM(ShopItemLockedReason, MinLevel, BuyLimitReached, InsufficientBalance, Unlocked)

// The functions that take an item expect a product with a shop block.

// Returns how many units the club has bought and not sold again. A look that it owns counts as bought.
int GetBuyAmount(const model::Club& club, const products::VOProductTemplate& item);
// Returns how many units a club of this level may have bought in all.
int GetCurrentBuyLimit(const model::Club& club, const products::VOProductTemplate& item, int level);
// Returns how many units the limit allows in one purchase now.
int GetRemainingBuyAmount(const model::Club& club, const products::VOProductTemplate& item);
ShopItemLockedReason GetLockedState(const model::Club& club, const products::VOProductTemplate& item);

struct BuyItemCommand : Paid {
    core::MongoId Id; // of the product
    int Amount = 1;
    ShopItemType ShopType = ShopItemType::Product;
    core::MongoId UserProductId;

    PaymentFailure Check(const model::Club& club) const;
    economy::Price Price(const model::Club& club) const;
    void Apply(model::Club& club);
    static const engine::Table kTable;
};

// Sells units of the warehouse back to the shop, once that is unlocked. It frees as many of the buy limit.
struct SellItemCommand {
    ShopItemType ShopType = ShopItemType::Product;
    core::MongoId Id; // of the product
    int Amount = 1;
    core::MongoId UserProductId;

    void Apply(model::Club& club);
    static const engine::Table kTable;
};

// Raises the buy limit of a product that has an entry in the warehouse, by as much as a level would.
struct ExtendBuyLimitCommand : Paid {
    core::MongoId ProductId;

    PaymentFailure Check(const model::Club& club) const;
    economy::Price Price(const model::Club& club) const;
    void Apply(model::Club& club);
    static const engine::Table kTable;
};

}
