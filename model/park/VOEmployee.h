#pragma once

#include "engine/base/Values.h"
#include "model/core/EpochTime.h"
#include "model/core/MongoId.h"

namespace park {

// Somebody hired for a while.
struct VOEmployee {
    core::MongoId Id;
    core::MongoId TemplateId;
    core::EpochTime ExpirationTime;

    static const engine::Table kTable;
};

}
