#pragma once

#include "engine/base/Enum.h"
#include "engine/base/Ref.h"
#include "model/core/DateTime.h"
#include "model/core/MongoId.h"
#include "model/park/VOParkObject.h"

#include <vector>

namespace park {

NAMED_ENUM(ParkType, Main, Daily)

// The server's record of a club's grounds.
struct VOPark {
    core::MongoId Id;
    park::ParkType ParkType{};
    core::DateTime last_sim_update; // When the game last sent its tick, by the server's clock.
    int last_sim_tick = 0;
    std::vector<engine::Ref<VOGround>> Grounds;
    std::vector<engine::Ref<VODecoration>> Decorations;

    // Returns the stored objects in the groups in which they are spawned: first the tiles.
    std::vector<std::vector<engine::Ref<VOParkObject>>> GetAllObjectsPackageWise() const;

    static const engine::Table kTable;
};

// How the visitors of a friend's grounds feel. No call returns it yet.
struct GetForeignParkStateResponse {
    int park_id = 0, visitors_total = 0, visitors_max = 0, visitors_current = 0;
    int visitors_very_happy = 0, visitors_happy = 0, visitors_neutral = 0, visitors_sad = 0,
        visitors_angry = 0;

    static const engine::Table kTable;
};

struct GetCompleteParkOfUserResponse {
    engine::Ref<VOPark> park;

    static const engine::Table kTable;
};

}
