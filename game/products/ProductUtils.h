#pragma once

#include "engine/base/Colour.h"
#include "engine/draw/Texture.h"
#include "model/products/VOProductTemplate.h"

#include <string>

// The names and pictures of products.
namespace products::ProductUtils {

std::string GetTranslation(const core::MongoId& productId);
std::string GetDescriptionTranslation(const core::MongoId& productId);

// Returns the name of the product's sprite, or "card_dummy" when its skin names none.
std::string GetProductImageName(const VOProductTemplate& product);
engine::Ref<engine::Sprite> GetProductImageSprite(const VOProductTemplate& product);
std::string GetProductCategoryImageName(ProductCategory category);

// Returns the pure colour that stands for a rarity. The cards have softer ones from
// content/styles/values.txt.
engine::Colour GetColor(ProductRarity rarity);

}
