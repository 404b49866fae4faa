#include "model/park/VOPark.h"

#include "engine/base/Table.h"

namespace park {

const engine::Table VOPark::kTable = engine::Describe<VOPark>("VOPark",
    {
        {"_id", &VOPark::Id},
        {"type", &VOPark::ParkType},
        {"last_sim_update", &VOPark::last_sim_update},
        {"last_sim_tick", &VOPark::last_sim_tick},
    });

const engine::Table GetCompleteParkOfUserResponse::kTable = engine::Describe<GetCompleteParkOfUserResponse>(
    "GetCompleteParkOfUserResponse", {{"park", &GetCompleteParkOfUserResponse::park}});

}
