#pragma once

#include "model/club/VOAvatar.h"

#include <string>
#include <vector>

namespace club {

// A part that a look can have.
struct VOEquipmentTemplate {
    EquipmentType Type{};
    std::string Id;

    static const engine::Table kTable;
};

// Two colours that parts of one type can have.
struct VOEquipmentColorTemplate {
    EquipmentType Type{};
    std::string Id;
    engine::Ref<VOColour> PrimaryColour;
    engine::Ref<VOColour> SecondaryColour;

    static const engine::Table kTable;
};

struct GetAvatarTemplatesResponse {
    std::vector<engine::Ref<VOEquipmentTemplate>> EquipmentTemplates;
    std::vector<engine::Ref<VOEquipmentColorTemplate>> ColorTemplates;

    static const engine::Table kTable;
};

}
