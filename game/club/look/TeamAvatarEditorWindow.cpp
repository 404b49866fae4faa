#include "club/look/AvatarView.h"
#include "club/look/LookEditorWindow.h"
#include "model/products/VOProductTemplate.h"
#include "net/Changes.h"

#include <algorithm>
#include <array>

namespace club {
namespace {

constexpr std::array kTypes{EquipmentType::Shirt, EquipmentType::Trousers, EquipmentType::Socks};

// Lets the player dress the club. The first outfield footballer of the squad tries the kit on.
class TeamAvatarEditorWindow final : public LookEditorWindow {
public:
    static const engine::Table kTable;

private:
    void CopyLook() override
    {
        const app::GetUserResponse& user = *_changes->Club().User;
        const auto model = std::ranges::find_if(
            user.Players, [](auto& player) { return player->PlayerType != PlayerType::Goalkeeper; });
        _copy = engine::MakeRef<VOAvatar>(model == user.Players.end() ? VOAvatar() : *(*model)->Avatar);
        _copy->Shirt = CopyOf(*user.Avatar->Shirt, EquipmentType::Shirt);
        _copy->Trousers = CopyOf(*user.Avatar->Trousers, EquipmentType::Trousers);
        _copy->Socks = CopyOf(*user.Avatar->Socks, EquipmentType::Socks);
    }

    // The copy names its pattern even where none was chosen yet, so that the list can mark the one that is
    // worn.
    engine::Ref<VOAvatarEquipment> CopyOf(VOAvatarEquipment part, EquipmentType type) const
    {
        if (part.TextureName.empty())
            part.TextureName = _avatars->GetDefinitionOrFallback(part.EquipmentId, type).Texture;
        if (part.TextureName.empty())
            part.TextureName = part.EquipmentId;
        return engine::MakeRef<VOAvatarEquipment>(part);
    }

    void ShowLook() override { _avatarView->Show(_copy, _copy); }
    void SaveLook() override { _avatars->SaveChanges(*_copy); }

    Piece PieceOf(int tab) override
    {
        constexpr const char* kTitles[] = {
            "team_avatar_window_shirt", "team_avatar_window_trousers", "team_avatar_window_socks"};
        VOAvatarEquipment& part = *std::array{_copy->Shirt, _copy->Trousers, _copy->Socks}.at(tab);
        return {kTitles[tab], part.TextureName, part.PrimaryColour, part.SecondaryColour};
    }

    LookProducts PatternsOf(int tab) const override
    {
        return _avatars->GetUnlockedPartsOfType(kTypes.at(tab));
    }
    std::string PatternOf(const Product& product) const override { return product.AvatarPart->Texture; }
    LookProducts NewPatterns() const override { return _avatars->GetNewParts(); }
    void ResetNewPatterns() override { _avatars->ResetNewParts(); }
    ColourCategory Category() const override { return ColourCategory::Avatar; }

    engine::Handle<AvatarView> _avatarView;
    engine::Ref<VOAvatar> _copy;
    core::EnsuredService<IAvatarManager> _avatars;
    core::EnsuredService<net::IChanges> _changes;
};

const engine::Table TeamAvatarEditorWindow::kTable =
    engine::Describe<TeamAvatarEditorWindow, LookEditorWindow>(
        "TeamAvatarEditorWindow", {{"AvatarView", &TeamAvatarEditorWindow::_avatarView}});

}
}
