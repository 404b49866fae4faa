#include "model/products/VOUserProduct.h"

#include "engine/base/Table.h"

namespace products {

const engine::Table VOUserProduct::kTable = engine::Describe<VOUserProduct>("VOUserProduct",
    {
        {"_id", &VOUserProduct::Id},
        {"product_id", &VOUserProduct::ProductId},
        {"count", &VOUserProduct::Count},
        {"xp_count", &VOUserProduct::XpCount},
        {"buy_count", &VOUserProduct::BuyCount},
        {"last_updated", &VOUserProduct::LastUpdated},
        {"extended_buy_count", &VOUserProduct::ExtendedBuyCount},
        {"manually_unlocked", &VOUserProduct::ManuallyUnlocked},
    });

}
