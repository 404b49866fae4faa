#include "model/park/VOPark.h"

#include "engine/base/Table.h"

namespace park {

const engine::Table VOPark::kTable = engine::Describe<VOPark>("VOPark",
    {
        {"_id", &VOPark::Id},
        {"type", &VOPark::ParkType},
        {"last_sim_update", &VOPark::last_sim_update},
        {"last_sim_tick", &VOPark::last_sim_tick},
        {"grounds", &VOPark::Grounds},
        {"decorations", &VOPark::Decorations},
    });

std::vector<std::vector<engine::Ref<VOParkObject>>> VOPark::GetAllObjectsPackageWise() const
{
    using Package = std::vector<engine::Ref<VOParkObject>>;
    return {Package(Grounds.begin(), Grounds.end()), Package(Decorations.begin(), Decorations.end())};
}

const engine::Table GetForeignParkStateResponse::kTable =
    engine::Describe<GetForeignParkStateResponse>("GetForeignParkStateResponse",
        {
            {"park_id", &GetForeignParkStateResponse::park_id},
            {"visitors_total", &GetForeignParkStateResponse::visitors_total},
            {"visitors_max", &GetForeignParkStateResponse::visitors_max},
            {"visitors_current", &GetForeignParkStateResponse::visitors_current},
            {"visitors_very_happy", &GetForeignParkStateResponse::visitors_very_happy},
            {"visitors_happy", &GetForeignParkStateResponse::visitors_happy},
            {"visitors_neutral", &GetForeignParkStateResponse::visitors_neutral},
            {"visitors_sad", &GetForeignParkStateResponse::visitors_sad},
            {"visitors_angry", &GetForeignParkStateResponse::visitors_angry},
        });

const engine::Table GetCompleteParkOfUserResponse::kTable = engine::Describe<GetCompleteParkOfUserResponse>(
    "GetCompleteParkOfUserResponse", {{"park", &GetCompleteParkOfUserResponse::park}});

}
