#include "model/match_flow/VOReplay.h"

#include "engine/base/Table.h"

namespace match_flow {

const engine::Table VOReplay::kTable = engine::Describe<VOReplay, VOGame>(
    "VOReplay", {{"start_time", &VOReplay::StartTime}, {"Events", &VOReplay::Events}});

}
