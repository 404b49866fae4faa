/*
 * Runs a window with two states that exclude each other: the subjects with the titles of the open
 * one, or a single tip with its pages. Toggling a subject filters the manager's tips into rows,
 * and a press on a row sends its tip up to the window, which changes the state and fills the
 * pages. Going back restores the subjects and the selection. Init first brings the window to its
 * closed beginning and then looks at the window action, which may open a tip at once.
 */
#include "core/Localization.h"
#include "engine/base/Text.h"
#include "engine/canvas/Pointers.h"
#include "feedback/Icons.h"
#include "feedback/hints/HintViewModel.h"
#include "feedback/tooltips/ToolTipTrigger.h"
#include "guidance/tips/TipManager.h"
#include "guidance/tips/TipPages.h"
#include "guidance/tips/TipWindowAction.h"
#include "ui/Pieces.h"
#include "ui/widgets/ToggleGroupExpanded.h"

#include <algorithm>

namespace guidance {
namespace {

using core::Loca;

// The key is built from the name of the enum value, so Booster gives tip_category_booster_name.
// Whoever renames a value must rename the key of its text too.
std::string NameOf(TipCategory category)
{
    return Loca::Get("tip_category_" + engine::ToLower(engine::NameOf(category)) + "_name");
}

const char* IconOf(TipCategory category)
{
    switch (category) {
    case TipCategory::Booster:
        return feedback::Icons::ICON_TIP_CATEGORY_BOOSTER;
    case TipCategory::Employee:
        return feedback::Icons::ICON_TIP_CATEGORY_EMPLOYEE;
    // A category without a case of its own shares the general icon.
    default:
        return feedback::Icons::ICON_TIP_CATEGORY_GENERAL;
    }
}

// A subject in the list on the left. Its toggle is on while it is open.
class TipCategoryViewModel final : public engine::Component {
public:
    // OnCategoryToggled asks for this through the object of the open toggle, so the toggle and
    // this component must sit on the same object.
    TipCategory Category() const { return _category; }

    void Show(TipCategory category)
    {
        _category = category;
        ui::SetIcon(_icon, IconOf(category));
        _titleName->SetText(NameOf(category));
    }

    void ShowArrow(bool isShown) { _arrow->SetActive(isShown); }

    static const engine::Table kTable;

private:
    engine::Handle<engine::Image> _icon;
    engine::Handle<engine::Label> _titleName;
    engine::Handle<engine::Object> _arrow;
    TipCategory _category{};
};

const engine::Table TipCategoryViewModel::kTable =
    engine::Describe<TipCategoryViewModel, engine::Component>("TipCategoryViewModel",
        {
            {"Icon", &TipCategoryViewModel::_icon},
            {"TitleName", &TipCategoryViewModel::_titleName},
            {"Arrow", &TipCategoryViewModel::_arrow},
        });

// The name of a tip, which opens it.
class TipSelectionViewModel final : public engine::Component, public feedback::ITextToolTipProvider {
public:
    void Show(const engine::Ref<VOTip>& tip)
    {
        _tip = tip;
        _tipTitle->SetText(Loca::Get(tip->NameKey()));
    }

    // The call travels up by name and reaches TipWindow::ShowTip through the window's table. The
    // string and the type of the argument must match that entry, or the press opens nothing.
    void OnClick() { GetObject().SendUpwards("ShowTip", _tip, engine::Receiver::Required); }

    std::string ToolTipTitle() const override { return _tipTitle->Text(); }
    std::string ToolTipText() const override { return ""; }

    static const engine::Table kTable;

private:
    engine::Handle<engine::Label> _tipTitle;
    engine::Ref<VOTip> _tip;
};

const engine::Table TipSelectionViewModel::kTable =
    engine::Describe<TipSelectionViewModel, engine::Component>("TipSelectionViewModel",
        {{"TipTitle", &TipSelectionViewModel::_tipTitle}}, {{"OnClick", &TipSelectionViewModel::OnClick}});

// All that the advisor knows: the subjects beside the tips of the open one, or one tip in place of both.
class TipWindow final : public ui::WindowFor<TipWindowAction> {
public:
    // The way back leads from a tip to the subjects first.
    bool GoBack() override
    {
        // With the subjects in sight there is no step back inside the window, and false tells the
        // caller so.
        if (_categoryRoot->IsActiveSelf())
            return false;
        SetState(TipWindowState::Categories);
        // The opener is remembered from an earlier moment and may be empty or inactive by now. The
        // subjects are shown before this test, so that an opener among them is back in sight.
        if (_opener && _opener->IsActive())
            engine::Pointers::Current().Select(_opener.Get());
        return true;
    }

    void OnCategoryToggled()
    {
        const engine::Toggle* const open = _categoryGroup->Active();
        // The arrows stand on all subjects or on none: they show as long as no subject is open.
        for (TipCategoryViewModel* const entry : _tipCategories->Rows<TipCategoryViewModel>())
            entry->ShowArrow(!open);
        _titles->SetActive(open != nullptr);
        // Titles and hint take turns. An open subject hides the hint and fills the titles, and
        // closing it brings the hint back.
        if (open) {
            _hint->Hide();
            ShowTitles(open->GetObject().Get<TipCategoryViewModel>()->Category());
        } else {
            _hint->Show(feedback::HintConfig::Of("hint_window_hint"));
        }
    }

    void ShowTip(const engine::Ref<VOTip>& tip)
    {
        // Must be read before the last line of this method moves the selection, or GoBack would
        // return to a button of the tip instead of the row.
        _opener = engine::Pointers::Current().Selected();
        SetState(TipWindowState::TipDetail);
        _tipTitle->SetText(Loca::Get(tip->NameKey()));
        _pages->Show(*tip);
        // This follows Show, because the last page is known only when the steps are counted. A tip
        // of one page is on its last page at once and its next arrow cannot be pressed, so the way
        // back is selected instead.
        engine::Pointers::Current().Select(_pages->IsOnLastPage() ? _back.Get() : &_pages->NextButton());
    }

    static const engine::Table kTable;

private:
    enum class TipWindowState { Categories, TipDetail };

    void Init() override
    {
        WindowFor::Init();
        std::vector<TipCategory> categories = engine::AllOf<TipCategory>();
        // None is a value of the enum but no subject to list.
        std::erase(categories, TipCategory::None);
        _tipCategories->Show<TipCategoryViewModel>(
            categories, [](auto& entry, auto category) { entry.Show(category); });
        // Comes after the list is filled, so that the toggles of the new rows can be bound.
        _categoryGroup->BindChildren();
        // A toggle that starts switched on is put out silently, and OnCategoryToggled is called
        // once below for the state with nothing open.
        if (engine::Toggle* const open = _categoryGroup->Active())
            open->SetOnSilently(false);
        SetState(TipWindowState::Categories);
        OnCategoryToggled();
        // Comes last, because a tip named by the action must replace the subjects that were just
        // shown.
        OnWindowActionChanged();
    }

    void OnWindowActionChanged() override
    {
        // Without an action, or with an unknown id, the Ref is empty and the window stays as it
        // is.
        if (const engine::Ref<VOTip> tip = _windowAction ? _manager->GetTip(_windowAction->TipId) : nullptr)
            ShowTip(tip);
    }

    void SetState(TipWindowState state)
    {
        // Both roots are set together, so one of them is active and the other is not. No field
        // stores the state: GoBack reads it from the category root.
        _categoryRoot->SetActive(state == TipWindowState::Categories);
        _tipRoot->SetActive(state == TipWindowState::TipDetail);
    }

    void ShowTitles(TipCategory category)
    {
        // A copy, because the next step erases from it and the manager's own list must stay whole.
        std::vector<engine::Ref<VOTip>> tips = _manager->GetTips();
        // Tips without steps are left out, as they have no page to show. Of three tips in the
        // category, one of them without steps, two rows remain.
        std::erase_if(
            tips, [category](auto& tip) { return tip->Category != category || tip->Steps.empty(); });
        _activeTipCategoryTitle->SetText(NameOf(category));
        _tips->Show<TipSelectionViewModel>(tips, [](auto& row, auto& tip) { row.Show(tip); });
    }

    engine::Handle<engine::Object> _categoryRoot, _titles, _tipRoot, _back;
    engine::Handle<ui::ListConfig> _tipCategories;
    engine::Handle<ui::SwipeListConfig> _tips;
    engine::Handle<ui::ToggleGroupExpanded> _categoryGroup;
    engine::Handle<feedback::HintViewModel> _hint;
    engine::Handle<engine::Label> _activeTipCategoryTitle, _tipTitle;
    engine::Handle<TipPages> _pages;

    engine::Handle<engine::Object> _opener; // The mark of the keys returns there.
    core::EnsuredService<ITipManager> _manager;
};

const engine::Table TipWindow::kTable = engine::Describe<TipWindow, ui::BaseWindow>("TipWindow",
    {
        {"CategoryRoot", &TipWindow::_categoryRoot},
        {"TipCategories", &TipWindow::_tipCategories},
        {"CategoryGroup", &TipWindow::_categoryGroup},
        {"Hint", &TipWindow::_hint},
        {"Titles", &TipWindow::_titles},
        {"ActiveTipCategoryTitle", &TipWindow::_activeTipCategoryTitle},
        {"Tips", &TipWindow::_tips},
        {"TipRoot", &TipWindow::_tipRoot},
        {"TipTitle", &TipWindow::_tipTitle},
        {"Pages", &TipWindow::_pages},
        {"Back", &TipWindow::_back},
    },
    {{"OnCategoryToggled", &TipWindow::OnCategoryToggled}, {"ShowTip", &TipWindow::ShowTip}});

}
}
