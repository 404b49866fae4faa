#pragma once

#include "engine/base/Enum.h"
#include "engine/base/Ref.h"
#include "engine/base/Values.h"
#include "model/club/VOColour.h"

#include <string>

namespace club {

NAMED_ENUM(EmblemPartType, Base, Icon, Overlay)

// One layer of an emblem, named by its product.
struct VOEmblemPartInfo {
    std::string EmblemId;
    engine::Ref<VOColour> PrimaryColour;
    engine::Ref<VOColour> SecondaryColour;

    static const engine::Table kTable;
};

// The emblem of a club: three layers, one upon the other.
struct VOEmblemInfo {
    engine::Ref<VOEmblemPartInfo> EmblemBase;
    engine::Ref<VOEmblemPartInfo> EmblemIcon;
    engine::Ref<VOEmblemPartInfo> EmblemOverlay;

    static const engine::Table kTable;
};

}
