#include "model/club/VOEmblemInfo.h"

#include "engine/base/Table.h"

namespace club {

const engine::Table VOEmblemPartInfo::kTable = engine::Describe<VOEmblemPartInfo>("VOEmblemPartInfo",
    {
        {"emblem_id", &VOEmblemPartInfo::EmblemId},
        {"primary_colour", &VOEmblemPartInfo::PrimaryColour},
        {"secondary_colour", &VOEmblemPartInfo::SecondaryColour},
    });

const engine::Table VOEmblemInfo::kTable = engine::Describe<VOEmblemInfo>("VOEmblemInfo",
    {
        {"emblem_base", &VOEmblemInfo::EmblemBase},
        {"emblem_icon", &VOEmblemInfo::EmblemIcon},
        {"emblem_overlay", &VOEmblemInfo::EmblemOverlay},
    });

}
