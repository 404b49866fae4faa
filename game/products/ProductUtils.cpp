#include "products/ProductUtils.h"

#include "core/Localization.h"
#include "ui/WorldGUIUtils.h"

namespace products {
namespace {

std::string TextOf(const core::MongoId& productId, const char* ending)
{
    const std::string key = "product_" + productId.Value() + ending;
    return core::Loca::Get(key);
}

}

std::string ProductUtils::GetTranslation(const core::MongoId& productId)
{
    return TextOf(productId, "_name");
}

std::string ProductUtils::GetDescriptionTranslation(const core::MongoId& productId)
{
    return TextOf(productId, "_info_text");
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

}
