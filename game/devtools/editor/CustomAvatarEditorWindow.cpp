/*
 * Shows a footballer's figure next to the equipment, patterns and colours that can be had. Init
 * takes the avatar of the last player, shows it, and calls ShowGroup for each equipment filter
 * found below the window. ShowGroup fills that group's list with the parts of the filter's type
 * and marks the worn one. Patterns and colours come from the managers in one call each. After Init
 * only ResetView acts, and it changes nothing but the view.
 */
#include "club/LookManagers.h"
#include "club/look/AvatarEquipmentViewModel.h"
#include "club/look/AvatarView.h"
#include "club/look/ColourPairViewModel.h"
#include "model/club/VOPlayer.h"
#include "model/products/VOProductTemplate.h"
#include "net/Changes.h"
#include "ui/BaseWindow.h"
#include "ui/Colours.h"
#include "ui/Pieces.h"
#include "ui/lists/ListProvider.h"

#include <algorithm>

namespace devtools {
namespace {

using club::EquipmentType;
using Equipment = engine::Ref<club::VOEquipmentTemplate>;

// Shows the squad's last footballer beside all heads, hair, shirts and colours that there are. It edits
// nothing: the entries report their clicks, and nobody answers.
class CustomAvatarEditorWindow final : public ui::BaseWindow {
public:
    static const engine::Table kTable;

private:
    void Init() override
    {
        BaseWindow::Init();
        // The squad must not be empty, since back() needs an element.
        const engine::Ref<club::VOAvatar> avatar = _changes->Club().User->Players.back()->Avatar;
        _avatarView->Show(avatar);
        for (const club::EquipmentFilter* const filter : GetObject().GetAllBelow<club::EquipmentFilter>()) {
            // Only hair is told apart here. A filter of any other type is compared with the worn
            // head, so a group that holds no heads would have no frame.
            const auto& worn = filter->Type == EquipmentType::Hair ? avatar->Hair : avatar->Head;
            ShowGroup(*filter, _avatars->GetEquipmentTemplate(worn->EquipmentId));
        }
        _patterns->Show<engine::Image>(_avatars->GetAllPatternTemplates(EquipmentType::Shirt),
            [](engine::Image& picture, const auto& product) { ui::SetIcon(&picture, product->Skin); });
        _colours->Show<club::ColourPairViewModel>(
            core::EnsuredService<club::IColourManager>()->GetAllColourTemplates(club::ColourCategory::Avatar),
            [](auto& entry, const auto& product) {
                entry.SetColourPair(engine::MakeRef<club::ColourPair>(
                    club::ColourPair{product->Colour->PrimaryColour, product->Colour->SecondaryColour}));
            });
    }

    // The part that the footballer wears has a frame. Hair and beards lie on a plain head.
    void ShowGroup(const club::EquipmentFilter& filter, const Equipment& worn) const
    {
        std::vector<Equipment> parts = _avatars->Equipment();
        // The manager's list holds parts of all types, so the local copy is cut down to the
        // filter's type before it is shown.
        std::erase_if(parts, [&](const Equipment& part) { return part->Type != filter.Type; });
        const engine::Object& group = filter.GetObject();
        // The callback holds references to this method's parameters, so the entries have to be
        // filled before ShowGroup returns.
        group.GetBelow<ui::ListConfig>()->Show<club::AvatarEquipmentViewModel>(
            parts, [&](auto& entry, auto& part) {
                // Beards are not of type Hair, so they are known by the end of their skin's name.
                // A part with the skin "full_beard" gets the hair colour and the head under it,
                // while a plain head gets the skin colour and no "Under".
                const bool isHairy = part->Type == EquipmentType::Hair
                    || _avatars->GetEquipmentDefinition(part->Id).Skin.ends_with("beard");
                const auto colour = _avatars->GetColorTemplate(isHairy ? "hair_colour_02" : "skin_colour_02");
                entry.SetEquipment(part, ui::ColourOf(colour->PrimaryColour));
                ui::SetShown(entry.GetObject().FindChild("Under"), isHairy);
                ui::SetShown(entry.GetObject().FindChild("Worn"), part == worn);
            });
        // std::unique drops only neighbours that the comparer finds equal, so the order of the
        // parts matters: groups A, A, B, A become A, B, A. The list above has already been given
        // all parts.
        parts.erase(std::unique(parts.begin(), parts.end(), club::EquipmentGroupComparer()), parts.end());
        // A type without parts gives the group null, because front() of an empty vector is
        // undefined. The search includes inactive objects, so a hidden group is found as well.
        group.GetBelow<club::EquipmentGroupViewModel>(engine::Inactive::Include)
            ->SetEquipment(parts.empty() ? nullptr : parts.front());
    }

    void ResetView() { _avatarView->ResetPositionAndRotation(true, true); }

    engine::Handle<club::AvatarView> _avatarView;
    engine::Handle<ui::ListConfig> _patterns, _colours;
    core::EnsuredService<club::IAvatarManager> _avatars;
    core::EnsuredService<net::IChanges> _changes;
};

// Pairs the names with the window's fields, and lists ResetView as the one method that can be
// called by name.
const engine::Table CustomAvatarEditorWindow::kTable =
    engine::Describe<CustomAvatarEditorWindow, ui::BaseWindow>("CustomAvatarEditorWindow",
        {
            {"AvatarView", &CustomAvatarEditorWindow::_avatarView},
            {"Patterns", &CustomAvatarEditorWindow::_patterns},
            {"Colours", &CustomAvatarEditorWindow::_colours},
        },
        {{"ResetView", &CustomAvatarEditorWindow::ResetView}});

}
}
