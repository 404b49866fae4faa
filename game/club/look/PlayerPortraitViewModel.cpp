#include "club/look/PlayerPortraitViewModel.h"

#include "club/LookManagers.h"
#include "feedback/popups/NotificationData.h"
#include "feedback/popups/NotificationPicture.h"
#include "net/Changes.h"
#include "ui/Colours.h"
#include "ui/Pieces.h"

namespace club {
namespace {

constexpr size_t kBaseNameLength = 12; // "footballer_2" of "footballer_2_beard"

engine::Colour ScaleColorNotAlpha(const engine::Colour& colour, float factor)
{
    return {colour.R * factor, colour.G * factor, colour.B * factor, colour.A};
}

void Tint(engine::Image& layer, const engine::Ref<VOAvatarEquipment>& part, float brightness)
{
    layer.SetColour(ScaleColorNotAlpha(ui::ColourOf(part ? part->PrimaryColour : nullptr), brightness));
}

// Shows the footballer whom a standard popup is about.
class NotificationPortrait final : public engine::Component, public feedback::INotificationPicture {
public:
    bool ShowPicture(const feedback::StandardNotificationData& data) override
    {
        GetObject().SetActive(static_cast<bool>(data.Portrait));
        _portrait->SetAvatar(data.Portrait);
        return GetObject().IsActiveSelf();
    }

    static const engine::Table kTable;

private:
    engine::Handle<PlayerPortraitViewModel> _portrait;
};

const engine::Table NotificationPortrait::kTable = engine::Describe<NotificationPortrait, engine::Component>(
    "NotificationPortrait", {{"Portrait", &NotificationPortrait::_portrait}});

}

const engine::Table PlayerPortraitViewModel::kTable =
    engine::Describe<PlayerPortraitViewModel, engine::Component>("PlayerPortraitViewModel",
        {
            {"portrait", &PlayerPortraitViewModel::_portrait},
            {"placeholder", &PlayerPortraitViewModel::_placeholder},
            {"torso", &PlayerPortraitViewModel::_torso},
            {"head", &PlayerPortraitViewModel::_head},
            {"eyes", &PlayerPortraitViewModel::_eyes},
            {"hair", &PlayerPortraitViewModel::_hair},
            {"beard", &PlayerPortraitViewModel::_beard},
            {"torsoColorScale", &PlayerPortraitViewModel::_torsoColorScale},
            {"headColorScale", &PlayerPortraitViewModel::_headColorScale},
            {"hairColorScale", &PlayerPortraitViewModel::_hairColorScale},
            {"beardColorScale", &PlayerPortraitViewModel::_beardColorScale},
        });

void PlayerPortraitViewModel::SetAvatar(const engine::Ref<VOAvatar>& avatar, const engine::Ref<VOAvatar>& kit)
{
    _avatar = avatar;
    _portrait->SetActive(static_cast<bool>(avatar));
    _placeholder->SetActive(!avatar);
    if (!avatar)
        return;

    const auto skinOf = [&](const engine::Ref<VOAvatarEquipment>& part, EquipmentType type) {
        return _avatarManager->GetDefinitionOrFallback(part ? part->EquipmentId : "", type).Skin;
    };
    const std::string headSkin = skinOf(avatar->Head, EquipmentType::Head);
    const bool hasBeard = headSkin.find("beard") != std::string::npos;
    const std::string base = hasBeard ? headSkin.substr(0, kBaseNameLength) : headSkin;
    ui::SetIcon(_head, base);
    ui::SetIcon(_eyes, base + "_eyes");
    ui::SetIcon(_hair, base + "_" + skinOf(avatar->Hair, EquipmentType::Hair));
    ui::SetIcon(_beard, hasBeard ? headSkin : "");
    Tint(*_head, avatar->Skin, _headColorScale);
    Tint(*_hair, avatar->Hair, _hairColorScale);
    Tint(*_beard, avatar->Hair, _beardColorScale);
    const engine::Ref<VOAvatar> worn = kit ? kit : _changes->Club().User->Avatar;
    Tint(*_torso, worn ? worn->Shirt : nullptr, _torsoColorScale);
}

}
