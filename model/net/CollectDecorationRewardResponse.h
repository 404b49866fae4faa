#pragma once

#include "engine/base/Values.h"
#include "model/core/EpochTime.h"

namespace net {

// The `data` of a result that collects a decoration's reward. No command of this game asks for one.
struct CollectDecorationRewardResponse {
    core::EpochTime NextChargeTime;

    static const engine::Table kTable;
};

}
