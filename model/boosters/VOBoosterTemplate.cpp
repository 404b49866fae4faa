#include "model/boosters/VOBoosterTemplate.h"

#include "engine/base/Table.h"

namespace boosters {

const engine::Table VOBoosterRarity::kTable = engine::Describe<VOBoosterRarity>("VOBoosterRarity",
    {
        {"Rarity", &VOBoosterRarity::Rarity},
        {"Chance", &VOBoosterRarity::Chance},
        {"fixed_amount", &VOBoosterRarity::FixedAmount},
    });

const engine::Table VOBoostedItem::kTable =
    engine::Describe<VOBoostedItem>("VOBoostedItem", {{"item_id", &VOBoostedItem::ItemId}});

const engine::Table VOCategoryChance::kTable = engine::Describe<VOCategoryChance>("VOCategoryChance",
    {{"chance", &VOCategoryChance::Chance}, {"categories", &VOCategoryChance::Categories}});

const engine::Table VOBoosterGuaranteed::kTable = engine::Describe<VOBoosterGuaranteed>("VOBoosterGuaranteed",
    {{"category_chances", &VOBoosterGuaranteed::CategoryChances}, {"amount", &VOBoosterGuaranteed::Amount}});

const engine::Table VOBoosterTutorialItem::kTable =
    engine::Describe<VOBoosterTutorialItem>("VOBoosterTutorialItem",
        {{"item_id", &VOBoosterTutorialItem::ItemId}, {"amount", &VOBoosterTutorialItem::Amount}});

const engine::Table VOBoosterTemplate::kTable = engine::Describe<VOBoosterTemplate>("VOBoosterTemplate",
    {
        {"_id", &VOBoosterTemplate::Id},
        {"base_price", &VOBoosterTemplate::BasePrice},
        {"Rarities", &VOBoosterTemplate::Rarities},
        {"Boosted", &VOBoosterTemplate::Boosted},
        {"guaranteed_items", &VOBoosterTemplate::GuaranteedItems},
        {"tutorial_items", &VOBoosterTemplate::TutorialItems},
        {"glow_color", &VOBoosterTemplate::GlowColor},
        {"order", &VOBoosterTemplate::Order},
    });

}
