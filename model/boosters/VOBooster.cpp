#include "model/boosters/VOBooster.h"

#include "engine/base/Table.h"

namespace boosters {

const engine::Table VOBoosterItem::kTable = engine::Describe<VOBoosterItem>("VOBoosterItem",
    {
        {"_id", &VOBoosterItem::Id},
        {"product_id", &VOBoosterItem::ProductId},
        {"Opened", &VOBoosterItem::Opened},
        {"special_info", &VOBoosterItem::Specialinfo},
    });

const engine::Table VOBooster::kTable = engine::Describe<VOBooster>("VOBooster",
    {
        {"_id", &VOBooster::Id},
        {"template_id", &VOBooster::TemplateId},
        {"level", &VOBooster::UserLevel},
        {"Opened", &VOBooster::Opened},
        {"Items", &VOBooster::Items},
    });

}
