#include "club/look/LookEditorWindow.h"

#include "core/Localization.h"
#include "model/products/VOProductTemplate.h"
#include "ui/Colours.h"
#include "ui/Pieces.h"
#include "ui/lists/ListProvider.h"

#include <algorithm>

namespace club {
namespace {

using ProductRef = engine::Ref<products::VOProductTemplate>;

bool IsSame(const engine::Ref<VOColour>& a, const engine::Ref<VOColour>& b)
{
    return ui::ColourOf(a) == ui::ColourOf(b);
}

bool IsPair(const ColourInfo& pair, const engine::Ref<VOColour>& first, const engine::Ref<VOColour>& second)
{
    return IsSame(pair.PrimaryColour, first) && IsSame(pair.SecondaryColour, second);
}

// An entry of an editor's list: a pattern on styles/Look, or a pair of colours on styles/ColourPair. Every
// press is reported, also one on the chosen entry, because that swaps two colours.
class LookProductViewModel final : public engine::Component {
public:
    struct Marks {
        bool IsChosen;
        bool IsNew;
    };

    void Show(const ProductRef& product, Marks marks)
    {
        _product = product;
        _chosen->SetActive(marks.IsChosen);
        _newIndicator->SetActive(marks.IsNew);
        ui::SetIcon(_icon, "icon_" + product->Id.Value());
        if (product->Colour) {
            _primary->SetColour(ui::ColourOf(product->Colour->PrimaryColour));
            _secondary->SetColour(ui::ColourOf(product->Colour->SecondaryColour));
        }
    }

    static const engine::Table kTable;

private:
    void OnClick()
    {
        const ProductRef product = _product;
        GetObject().SendUpwards(product->Colour ? "OnColourClicked" : "OnPatternClicked", product);
    }

    engine::Handle<engine::Image> _icon, _primary, _secondary;
    engine::Handle<engine::Object> _chosen, _newIndicator;
    ProductRef _product;
};

const engine::Table LookProductViewModel::kTable =
    engine::Describe<LookProductViewModel, engine::Component>("LookProductViewModel",
        {
            {"Icon", &LookProductViewModel::_icon},
            {"ColourImagePrimary", &LookProductViewModel::_primary},
            {"ColourImageSecondary", &LookProductViewModel::_secondary},
            {"Chosen", &LookProductViewModel::_chosen},
            {"NewIndicator", &LookProductViewModel::_newIndicator},
        },
        {{"OnClick", &LookProductViewModel::OnClick}});

}

const engine::Table LookEditorWindow::kTable =
    engine::Describe<LookEditorWindow, ui::BaseWindow>("LookEditorWindow",
        {
            {"Tabs", &LookEditorWindow::_tabs},
            {"PartTypeText", &LookEditorWindow::_partTypeText},
            {"PartsList", &LookEditorWindow::_partsList},
            {"PartsView", &LookEditorWindow::_partsView},
            {"ColourList", &LookEditorWindow::_colourList},
        },
        {
            {"OnTabChanged", &LookEditorWindow::OnTabChanged},
            {"OnPatternClicked", &LookEditorWindow::OnPatternClicked},
            {"OnColourClicked", &LookEditorWindow::OnColourClicked},
            {"Save", &LookEditorWindow::Save},
        });

void LookEditorWindow::Init()
{
    BaseWindow::Init();
    _unseen.clear();
    for (const LookProducts& products : {NewPatterns(), _colours->GetNewColours(Category())}) {
        for (const ProductRef& product : products)
            _unseen.insert(product.Get());
    }
    // They stay marked for this visit, however it ends.
    _colours->ResetNewColours(Category());
    ResetNewPatterns();

    CopyLook();
    for (const auto& tab : _tabs)
        tab->SetOnSilently(tab == _tabs.front());
    OnTabChanged(true);
    ShowLook();
}

void LookEditorWindow::OnTabChanged(bool isOn)
{
    if (!isOn)
        return;
    _tab =
        static_cast<int>(std::ranges::find_if(_tabs, [](auto& tab) { return tab->IsOn(); }) - _tabs.begin());
    _partTypeText->SetText(core::Loca::Get(PieceOf(_tab).TitleKey));
    _partsView->SetOffset(0);
    RefreshLists();
}

void LookEditorWindow::RefreshLists()
{
    const Piece piece = PieceOf(_tab);
    _partsList->Show<LookProductViewModel>(PatternsOf(_tab), [&](auto& entry, const ProductRef& product) {
        entry.Show(product, {PatternOf(*product) == piece.Pattern, _unseen.contains(product.Get())});
    });
    _colourList->Show<LookProductViewModel>(
        _colours->GetUnlockedColoursOfCategory(Category()), [&](auto& entry, const ProductRef& product) {
            const bool isWorn = IsPair(*product->Colour, piece.PrimaryColour, piece.SecondaryColour)
                || IsPair(*product->Colour, piece.SecondaryColour, piece.PrimaryColour);
            entry.Show(product, {isWorn, _unseen.contains(product.Get())});
        });
}

void LookEditorWindow::OnPatternClicked(const ProductRef& product)
{
    PieceOf(_tab).Pattern = PatternOf(*product);
    _unseen.erase(product.Get());
    RefreshLists();
    ShowLook();
}

void LookEditorWindow::OnColourClicked(const ProductRef& product)
{
    const Piece piece = PieceOf(_tab);
    const ColourInfo& pair = *product->Colour;
    const bool swaps = IsPair(pair, piece.PrimaryColour, piece.SecondaryColour);
    piece.PrimaryColour = swaps ? pair.SecondaryColour : pair.PrimaryColour;
    piece.SecondaryColour = swaps ? pair.PrimaryColour : pair.SecondaryColour;
    _unseen.erase(product.Get());
    RefreshLists();
    ShowLook();
}

void LookEditorWindow::Save()
{
    if (!IsOpen()) // A second press, while the window fades, does nothing.
        return;
    SaveLook();
    OnCloseClicked();
}

}
