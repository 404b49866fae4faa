#include "model/club/AvatarRules.h"

#include "engine/base/Table.h"
#include "model/core/RandomRules.h"

namespace club {
namespace {

template <class T>
engine::Ref<T> DrawOne(
    const std::vector<engine::Ref<T>>& templates, EquipmentType type, core::SynchronisedRandom& random)
{
    std::vector<engine::Ref<T>> ofType;
    for (const engine::Ref<T>& entry : templates) {
        if (entry->Type == type)
            ofType.push_back(entry);
    }
    return ofType.at(random.GetNextInt(static_cast<int>(ofType.size())));
}

engine::Ref<VOAvatarEquipment> DrawPart(
    const GetAvatarTemplatesResponse& templates, EquipmentType type, core::SynchronisedRandom& random)
{
    const auto part = engine::MakeRef<VOAvatarEquipment>();
    part->EquipmentId = DrawOne(templates.EquipmentTemplates, type, random)->Id;
    if (type == EquipmentType::Head)
        return part;
    part->PrimaryColour = DrawOne(templates.ColorTemplates, type, random)->PrimaryColour;
    part->SecondaryColour = DrawOne(templates.ColorTemplates, type, random)->SecondaryColour;
    return part;
}

}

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

engine::Ref<VOAvatar> DrawAvatar(
    const GetAvatarTemplatesResponse& templates, core::SynchronisedRandom& random)
{
    const auto avatar = engine::MakeRef<VOAvatar>();
    avatar->Skin = DrawPart(templates, EquipmentType::Skin, random);
    avatar->Hair = DrawPart(templates, EquipmentType::Hair, random);
    avatar->Shoes = DrawPart(templates, EquipmentType::Shoes, random);
    avatar->Head = DrawPart(templates, EquipmentType::Head, random);
    return avatar;
}

}
