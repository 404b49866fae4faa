#pragma once

#include "model/core/MongoId.h"
#include "model/economy/Price.h"
#include "model/products/VOProductTemplate.h"

#include <optional>
#include <string>
#include <vector>

namespace boosters {

struct VOBoosterRarity {
    products::ProductRarity Rarity{};
    float Chance = 0; // Percent.
    int FixedAmount = 0; // So many of the rolled cards are at least this rare.

    static const engine::Table kTable;
};

// A product that takes half of the cards of its rarity, together with the other boosted ones.
struct VOBoostedItem {
    core::MongoId ItemId;

    static const engine::Table kTable;
};

struct VOCategoryChance {
    float Chance = 0; // Percent.
    std::optional<std::vector<products::ProductCategory>> Categories; // A product must have them all.

    static const engine::Table kTable;
};

// Cards that are drawn by their category from all products, before the others are rolled.
struct VOBoosterGuaranteed {
    std::vector<VOCategoryChance> CategoryChances;
    int Amount = 0;

    static const engine::Table kTable;
};

// Cards that are always in the pack.
struct VOBoosterTutorialItem {
    core::MongoId ItemId;
    int Amount = 0;

    static const engine::Table kTable;
};

// A kind of pack. The products themselves say in which kinds they can be.
struct VOBoosterTemplate {
    core::MongoId Id; // A readable name such as "booster_bronze".
    std::optional<economy::VOPrice> BasePrice; // A pack without one can only be granted.
    std::vector<VOBoosterRarity> Rarities;
    std::vector<VOBoostedItem> Boosted;
    std::vector<VOBoosterGuaranteed> GuaranteedItems;
    std::vector<VOBoosterTutorialItem> TutorialItems;
    std::string GlowColor; // Such as "#F2C14B".
    int Order = 0; // Its place in the window.

    // The price holds at every level. Only a pack with a base price has one.
    economy::VOPrice GetPrice() const { return {BasePrice.value().Currency, BasePrice.value().Amount}; }

    // These return the name of its sprite and the keys of its texts.
    std::string Icon() const { return "icon_" + Id.Value(); }
    std::string NameKey() const { return "booster_" + Id.Value() + "_name"; }
    std::string DescriptionKey() const { return "booster_" + Id.Value() + "_description"; }
    std::string ContentDescriptionKey() const { return DescriptionKey() + "_content"; }

    static const engine::Table kTable;
};

}
