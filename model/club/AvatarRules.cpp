#include "model/club/AvatarRules.h"

#include "engine/base/Table.h"

namespace club {

const engine::Table VOEquipmentTemplate::kTable = engine::Describe<VOEquipmentTemplate>("VOEquipmentTemplate",
    {
        {"equipment_type", &VOEquipmentTemplate::Type},
        {"_id", &VOEquipmentTemplate::Id},
    });

const engine::Table VOEquipmentColorTemplate::kTable =
    engine::Describe<VOEquipmentColorTemplate>("VOEquipmentColorTemplate",
        {
            {"equipment_type", &VOEquipmentColorTemplate::Type},
            {"_id", &VOEquipmentColorTemplate::Id},
            {"primary_color", &VOEquipmentColorTemplate::PrimaryColour},
            {"secondary_color", &VOEquipmentColorTemplate::SecondaryColour},
        });

const engine::Table GetAvatarTemplatesResponse::kTable =
    engine::Describe<GetAvatarTemplatesResponse>("GetAvatarTemplatesResponse",
        {
            {"equipment_templates", &GetAvatarTemplatesResponse::EquipmentTemplates},
            {"color_templates", &GetAvatarTemplatesResponse::ColorTemplates},
        });

}
