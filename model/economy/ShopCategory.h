#pragma once

#include "engine/base/Enum.h"

namespace economy {

// The departments of the shop. `All` is its entrance and `None` stands for no department.
NAMED_ENUM(ShopCategory, Animal, Enclosure, Building, Decoration, Grass, Steppe, Forest, Mountain, Savanna,
    Jungle, Shop, Feature, Path, Flower, Bush, Tree, Border, Special, All, Toilet, Wastebin, None)

}
