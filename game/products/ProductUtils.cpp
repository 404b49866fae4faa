#include "products/ProductUtils.h"

#include "core/Localization.h"
#include "ui/over_world/WorldGUIUtils.h"

namespace products {
std::string ProductUtils::GetTranslation(const core::MongoId& productId)
{
    return core::Loca::Get("product_" + productId.Value() + "_name");
}

std::string ProductUtils::GetDescriptionTranslation(const core::MongoId& productId)
{
    return core::Loca::Get("product_" + productId.Value() + "_info_text");
}

std::string ProductUtils::GetProductImageName(const VOProductTemplate& product)
{
    return !product.Skin.empty() && engine::Sprite::Load(product.Skin) ? product.Skin : "card_dummy";
}

engine::Ref<engine::Sprite> ProductUtils::GetProductImageSprite(const VOProductTemplate& product)
{
    return ui::IconUtils::GetIcon(GetProductImageName(product));
}

std::string ProductUtils::GetProductCategoryImageName(ProductCategory category)
{
    return "category_" + engine::NameOf(category) + "_icon";
}

engine::Colour ProductUtils::GetColor(ProductRarity rarity)
{
    switch (rarity) {
    case ProductRarity::common:
        return {0, 1, 0, 1};
    case ProductRarity::rare:
        return {0, 0, 1, 1};
    case ProductRarity::epic:
        return {1, 0, 1, 1};
    default:
        return {1, 235 / 255.0f, 4 / 255.0f, 1};
    }
}

}
