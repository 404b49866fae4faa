#include "club/look/EmblemViewModel.h"
#include "club/look/LookEditorWindow.h"
#include "model/products/VOProductTemplate.h"
#include "net/Changes.h"

namespace club {
namespace {

// Lets the player put the club's emblem together from a shape, a symbol and an ornament.
class EmblemEditorWindow final : public LookEditorWindow {
public:
    static const engine::Table kTable;

private:
    void CopyLook() override
    {
        const VOEmblemInfo& emblem = *_changes->Club().User->Emblem;
        _copy = engine::MakeRef<VOEmblemInfo>(VOEmblemInfo{
            engine::MakeRef<VOEmblemPartInfo>(*emblem.EmblemBase),
            engine::MakeRef<VOEmblemPartInfo>(*emblem.EmblemIcon),
            engine::MakeRef<VOEmblemPartInfo>(*emblem.EmblemOverlay),
        });
    }

    void ShowLook() override { _emblem->SetEmblem(_copy); }
    void SaveLook() override { _emblems->SaveChanges(*_copy); }

    Piece PieceOf(int tab) override
    {
        // Each key is named after another layer; its text is the right one for this tab.
        constexpr const char* kTitles[] = {
            "team_emblem_window_overlay", "team_emblem_window_base", "team_emblem_window_icon"};
        VOEmblemPartInfo& layer =
            *std::array{_copy->EmblemBase, _copy->EmblemIcon, _copy->EmblemOverlay}.at(tab);
        return {kTitles[tab], layer.EmblemId, layer.PrimaryColour, layer.SecondaryColour};
    }

    LookProducts PatternsOf(int tab) const override
    {
        return _emblems->GetUnlockedPartsOfType(static_cast<EmblemPartType>(tab));
    }

    std::string PatternOf(const Product& product) const override { return product.Id.Value(); }
    LookProducts NewPatterns() const override { return _emblems->GetNewParts(); }
    void ResetNewPatterns() override { _emblems->ResetNewParts(); }
    ColourCategory Category() const override { return ColourCategory::Emblem; }

    engine::Handle<EmblemViewModel> _emblem;
    engine::Ref<VOEmblemInfo> _copy;
    core::EnsuredService<IEmblemManager> _emblems;
    core::EnsuredService<net::IChanges> _changes;
};

const engine::Table EmblemEditorWindow::kTable = engine::Describe<EmblemEditorWindow, LookEditorWindow>(
    "EmblemEditorWindow", {{"Emblem", &EmblemEditorWindow::_emblem}});

}
}
