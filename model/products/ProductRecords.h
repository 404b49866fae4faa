#pragma once

#include "model/products/VOProductTemplate.h"

#include <string>
#include <vector>

namespace model {
struct Club;
}

// The small records that name an amount of a product.
namespace products {

struct VOProductEntry {
    core::MongoId ProductId;
    int Amount = 0;

    // Returns an empty Ref for an unknown product.
    engine::Ref<VOProductTemplate> ProductTemplate(const model::Club& club) const;

    static const engine::Table kTable;
};

// What a view shows of an amount, and what is dropped on the trash.
struct ProductCount {
    engine::Ref<VOProductTemplate> Product;
    int Count = 0;
    std::string UnlockableProductText; // Unless it is empty, a view shows it in place of the numbers.

    static const engine::Table kTable;
};

struct ProductUserCount : ProductCount {
    int UserCount = 0; // what the club holds
};

struct VOBonusProduct {
    core::MongoId ProductId;
    int Amount = 0;
    bool Collected = false;

    static const engine::Table kTable;
};

struct ProductNew {
    core::MongoId ProductId;
    int Count = 0;

    static const engine::Table kTable;
};

struct ProductChanged {
    core::MongoId ProductId;
    int Amount = 0;

    static const engine::Table kTable;
};

// A change of the warehouse as a record. The game itself hears of changes by ProductsChangedMessage.
struct ProductsChanged {
    std::vector<ProductNew> ProductsNew;
    std::vector<ProductChanged> ProductsChange;

    static const engine::Table kTable;
};

}
