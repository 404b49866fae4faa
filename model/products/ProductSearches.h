#pragma once

#include "model/products/WarehouseRules.h"

#include <string_view>

namespace products {

// Both return the first such product in the order of the templates, or an empty Ref.
engine::Ref<VOProductTemplate> GetTemplateBySkin(const model::Club& club, std::string_view skinName);
// The source of a product is a part that makes it.
engine::Ref<VOProductTemplate> FindProductSource(const model::Club& club, const core::MongoId& productId);

// Orders the warehouse's entries of parts: the fewer are missing for a result, the earlier. It throws for an
// entry that is no part. The club must outlive it.
struct ProductPartCountComparer {
    const model::Club& Club;

    int Compare(const VOUserProduct& x, const VOUserProduct& y) const; // Returns -1, 0 or 1.
    bool operator()(const engine::Ref<VOUserProduct>& x, const engine::Ref<VOUserProduct>& y) const
    {
        return Compare(*x, *y) < 0;
    }
};

}
