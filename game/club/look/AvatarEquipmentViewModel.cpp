#include "club/look/AvatarEquipmentViewModel.h"

#include "club/LookManagers.h"
#include "ui/Pieces.h"

namespace club {

const engine::Table AvatarEquipmentViewModel::kTable =
    engine::Describe<AvatarEquipmentViewModel, engine::Component>("AvatarEquipmentViewModel",
        {{"Icon", &AvatarEquipmentViewModel::_icon}}, {{"OnClick", &AvatarEquipmentViewModel::OnClick}});

// Hair has a sprite for each head; this shows that for the first.
void AvatarEquipmentViewModel::SetEquipment(
    const engine::Ref<VOEquipmentTemplate>& equipment, const engine::Colour& tint)
{
    _equipment = equipment;
    GetObject().SetActive(static_cast<bool>(equipment));
    if (!equipment)
        return;
    const std::string& skin =
        core::EnsuredService<IAvatarManager>()->GetEquipmentDefinition(equipment->Id).Skin;
    ui::SetIcon(_icon, equipment->Type == EquipmentType::Hair ? "footballer_1_" + skin : skin);
    _icon->SetColour(tint);
}

void AvatarEquipmentViewModel::OnClick() { GetObject().SendUpwards("OnEquipmentClicked", _equipment); }

const engine::Table EquipmentGroupViewModel::kTable =
    engine::Describe<EquipmentGroupViewModel, engine::Component>("EquipmentGroupViewModel", {},
        {{"OnColourButtonClicked", &EquipmentGroupViewModel::OnColourButtonClicked}});

void EquipmentGroupViewModel::SetEquipment(const engine::Ref<VOEquipmentTemplate>& equipment)
{
    _equipment = equipment;
    GetObject().SetActive(static_cast<bool>(equipment));
}

void EquipmentGroupViewModel::OnColourButtonClicked()
{
    GetObject().SendUpwards("StartColorSelection", _equipment);
}

const engine::Table EquipmentFilter::kTable = engine::Describe<EquipmentFilter, engine::Component>(
    "EquipmentFilter", {{"Type", &EquipmentFilter::Type}});

}
