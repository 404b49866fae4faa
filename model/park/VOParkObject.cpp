#include "model/park/VOParkObject.h"

#include "engine/base/Table.h"

namespace park {

const engine::Table VOParkObject::kTable = engine::Describe<VOParkObject>("VOParkObject",
    {
        {"_id", &VOParkObject::Id},
        {"cell_x", &VOParkObject::cell_x},
        {"cell_y", &VOParkObject::cell_y},
        {"cell_z", &VOParkObject::cell_z},
        {"scale", &VOParkObject::Scale},
        {"rotation", &VOParkObject::Rotation},
    });

const engine::Table VOGround::kTable =
    engine::Describe<VOGround, VOParkObject>("VOGround", {{"ground_id", &VOGround::ground_id}});

const engine::Table VODecoration::kTable = engine::Describe<VODecoration, VOParkObject>("VODecoration",
    {{"decoration_id", &VODecoration::decoration_id}, {"connected", &VODecoration::ConnectedToEntrance}});

const engine::Table VOParkObjectTemplate::kTable =
    engine::Describe<VOParkObjectTemplate>("VOParkObjectTemplate",
        {
            {"_id", &VOParkObjectTemplate::Id},
            {"width", &VOParkObjectTemplate::Width},
            {"height", &VOParkObjectTemplate::Height},
            {"rotatable", &VOParkObjectTemplate::Rotatable},
            {"unique", &VOParkObjectTemplate::Unique},
        });

const engine::Table VOGroundTemplate::kTable =
    engine::Describe<VOGroundTemplate, VOParkObjectTemplate>("VOGroundTemplate");

const engine::Table VODecorationTemplate::kTable =
    engine::Describe<VODecorationTemplate, VOParkObjectTemplate>(
        "VODecorationTemplate", {{"decoration_type", &VODecorationTemplate::Type}});

const engine::Table GetGamePrototypesResponse::kTable =
    engine::Describe<GetGamePrototypesResponse>("GetGamePrototypesResponse",
        {
            {"grounds", &GetGamePrototypesResponse::Grounds},
            {"decorations", &GetGamePrototypesResponse::Decorations},
        });

}
