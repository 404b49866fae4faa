#pragma once

#include "engine/base/Enum.h"
#include "engine/base/Values.h"
#include "model/core/EpochTime.h"
#include "model/core/MongoId.h"

namespace economy {

NAMED_ENUM(PaymentItemCategory, common, package, deprecated)

// A package that is open to the player for a while.
struct VOPaymentPackage {
    core::MongoId Id;
    core::EpochTime PackageExpirationTime;
    int OriginalPrice = 0;

    static const engine::Table kTable;
};

}
