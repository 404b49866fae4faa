#pragma once

#include "engine/base/Enum.h"
#include "engine/base/Ref.h"
#include "model/core/DateTime.h"
#include "model/core/MongoId.h"

namespace park {

NAMED_ENUM(ParkType, Main, Daily)

// The server's record of a club's grounds.
struct VOPark {
    core::MongoId Id;
    park::ParkType ParkType{};
    core::DateTime last_sim_update; // When the game last sent its tick, by the server's clock.
    int last_sim_tick = 0;

    static const engine::Table kTable;
};

struct GetCompleteParkOfUserResponse {
    engine::Ref<VOPark> park;

    static const engine::Table kTable;
};

}
