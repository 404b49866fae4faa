#pragma once

#include "core/EpochTime.h"
#include "core/MongoId.h"
#include "engine/base/Values.h"

namespace park {

// Somebody hired for a while.
struct VOEmployee {
    core::MongoId Id;
    core::MongoId TemplateId;
    core::EpochTime ExpirationTime;

    static const engine::Table kTable;
};

}
