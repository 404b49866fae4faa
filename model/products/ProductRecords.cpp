#include "model/products/ProductRecords.h"

#include "engine/base/Table.h"
#include "model/products/WarehouseRules.h"

namespace products {

const engine::Table VOProductEntry::kTable = engine::Describe<VOProductEntry>(
    "VOProductEntry", {{"product_id", &VOProductEntry::ProductId}, {"Amount", &VOProductEntry::Amount}});

engine::Ref<VOProductTemplate> VOProductEntry::ProductTemplate(const model::Club& club) const
{
    return FindProduct(club, ProductId);
}

const engine::Table ProductCount::kTable = engine::Describe<ProductCount>("ProductCount",
    {
        {"Product", &ProductCount::Product},
        {"Count", &ProductCount::Count},
        {"UnlockableProductText", &ProductCount::UnlockableProductText},
    });

const engine::Table VOBonusProduct::kTable = engine::Describe<VOBonusProduct>("VOBonusProduct",
    {
        {"product_id", &VOBonusProduct::ProductId},
        {"Amount", &VOBonusProduct::Amount},
        {"Collected", &VOBonusProduct::Collected},
    });

const engine::Table ProductNew::kTable = engine::Describe<ProductNew>(
    "ProductNew", {{"id", &ProductNew::ProductId}, {"count", &ProductNew::Count}});

const engine::Table ProductChanged::kTable = engine::Describe<ProductChanged>(
    "ProductChanged", {{"id", &ProductChanged::ProductId}, {"amount", &ProductChanged::Amount}});

const engine::Table ProductsChanged::kTable = engine::Describe<ProductsChanged>("ProductsChanged",
    {{"products_new", &ProductsChanged::ProductsNew}, {"products_change", &ProductsChanged::ProductsChange}});

}
