#include "model/products/ProductSearches.h"

#include "model/Change.h"

#include <algorithm>

namespace products {
namespace {

template <class F>
engine::Ref<VOProductTemplate> FirstProduct(const model::Club& club, F matches)
{
    const auto& products = club.Templates->Products->Templates;
    const auto found = std::ranges::find_if(products, matches);
    return found == products.end() ? nullptr : *found;
}

int64_t MissingParts(const model::Club& club, const VOUserProduct& entry)
{
    const auto& info = ProductOf(club, entry.ProductId).ConvertibleInfo;
    if (!info)
        throw engine::Error("the product is no part");
    return int64_t{info->RequiredAmount} - entry.Count;
}

}

engine::Ref<VOProductTemplate> GetTemplateBySkin(const model::Club& club, std::string_view skinName)
{
    return FirstProduct(club, [&](const auto& product) { return product->Skin == skinName; });
}

engine::Ref<VOProductTemplate> FindProductSource(const model::Club& club, const core::MongoId& productId)
{
    return FirstProduct(club, [&](const auto& product) {
        return product->ConvertibleInfo && product->ConvertibleInfo->Result == productId.Value();
    });
}

int ProductPartCountComparer::Compare(const VOUserProduct& x, const VOUserProduct& y) const
{
    return static_cast<int>(std::clamp<int64_t>(MissingParts(Club, x) - MissingParts(Club, y), -1, 1));
}

}
