#include "model/club/VOColour.h"

#include "engine/base/Table.h"

namespace club {

const engine::Table VOColour::kTable = engine::Describe<VOColour>("VOColour",
    {
        {"R", &VOColour::R},
        {"G", &VOColour::G},
        {"B", &VOColour::B},
    });

}
