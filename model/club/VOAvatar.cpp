#include "model/club/VOAvatar.h"

#include "engine/base/Table.h"

namespace club {

const engine::Table VOAvatarEquipment::kTable = engine::Describe<VOAvatarEquipment>("VOAvatarEquipment",
    {
        {"equipment_id", &VOAvatarEquipment::EquipmentId},
        {"primary_colour", &VOAvatarEquipment::PrimaryColour},
        {"secondary_colour", &VOAvatarEquipment::SecondaryColour},
        {"texture", &VOAvatarEquipment::TextureName},
    });

const engine::Table VOAvatar::kTable = engine::Describe<VOAvatar>("VOAvatar",
    {
        {"hair", &VOAvatar::Hair},
        {"head", &VOAvatar::Head},
        {"skin", &VOAvatar::Skin},
        {"socks", &VOAvatar::Socks},
        {"shoes", &VOAvatar::Shoes},
        {"shirt", &VOAvatar::Shirt},
        {"trousers", &VOAvatar::Trousers},
    });

}
