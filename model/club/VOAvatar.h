#pragma once

#include "engine/base/Enum.h"
#include "engine/base/Ref.h"
#include "engine/base/Values.h"
#include "model/club/VOColour.h"

#include <string>

namespace club {

NAMED_ENUM(EquipmentType, Hair, Socks, Shirt, Trousers, Shoes, Skin, Head)

// One part of a look.
struct VOAvatarEquipment {
    std::string EquipmentId;
    engine::Ref<VOColour> PrimaryColour; // a head has no colours
    engine::Ref<VOColour> SecondaryColour;
    std::string TextureName; // the pattern, when one was chosen

    static const engine::Table kTable;
};

// What somebody looks like. A footballer has hair, head, skin and shoes of his own; shirt, trousers and socks
// are those of his club.
struct VOAvatar {
    engine::Ref<VOAvatarEquipment> Hair;
    engine::Ref<VOAvatarEquipment> Head;
    engine::Ref<VOAvatarEquipment> Skin;
    engine::Ref<VOAvatarEquipment> Socks;
    engine::Ref<VOAvatarEquipment> Shoes;
    engine::Ref<VOAvatarEquipment> Shirt;
    engine::Ref<VOAvatarEquipment> Trousers;

    static const engine::Table kTable;
};

}
