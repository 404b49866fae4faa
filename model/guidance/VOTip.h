#pragma once

#include "engine/base/Enum.h"
#include "model/core/MongoId.h"

#include <string>
#include <vector>

namespace guidance {

// The texts "tip_category_NAME_name" say what each of them is about.
NAMED_ENUM(TipCategory, Animals, Visitors, Shops, Decoration, Booster, Employee, Enclosure, Friends, Stores,
    General, None)
NAMED_ENUM(TipType, Text, Image)

// One page of a tip.
struct VOTipStep {
    std::string StepId;
    std::string Image; // the name of a picture in content/Sprites/Icons/Tips

    std::string TitleKey() const { return StepId + "_title"; }
    std::string DescriptionKey() const { return StepId + "_description"; }

    static const engine::Table kTable;
};

// Something that the advisor explains.
struct VOTip {
    core::MongoId Id;
    std::vector<VOTipStep> Steps;
    TipCategory Category{};
    TipType Type{};

    std::string NameKey() const { return "tips_" + Id.Value() + "_name"; }

    static const engine::Table kTable;
};

}
