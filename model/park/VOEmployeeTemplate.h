#pragma once

#include "engine/base/Enum.h"
#include "model/core/MongoId.h"
#include "model/economy/Price.h"

namespace park {

// The trainer's bonus is per cent more experience from matches, the manager's more matches for each contract,
// and the physio's per cent less time for a point of stamina.
NAMED_ENUM(EmployeeType, Trainer, Manager, Physio)

// Somebody who can be hired.
struct VOEmployeeTemplate {
    core::MongoId Id;
    economy::Price Price;
    int Bonus = 0;
    EmployeeType Type{};

    static const engine::Table kTable;
};

}
