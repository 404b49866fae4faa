/*
 * Shows the shop as an entrance with departments and, behind it, the cards of the items with tabs
 * and bread crumbs. A department, a search and a filter from the window action all end in
 * ShowItems, which takes the manager's list, drops what does not fit and fills the cards. Clicks
 * on tabs and crumbs come back to the window and fill the same lists anew. A card leads as far as
 * the buy popup, which the shop manager opens.
 */
#include "core/Localization.h"
#include "economy/Interruptions.h"
#include "economy/NewIndicators.h"
#include "economy/PaymentManager.h"
#include "economy/ShopManager.h"
#include "engine/base/Text.h"
#include "engine/canvas/Pointers.h"
#include "engine/canvas/Toggle.h"
#include "feedback/hints/HintMessages.h"
#include "feedback/tooltips/ToolTipTrigger.h"
#include "model/products/WarehouseRules.h"
#include "net/Changes.h"
#include "products/ProductUtils.h"
#include "products/ProductViews.h"
#include "ui/Destinations.h"
#include "ui/Pieces.h"
#include "ui/drag/DragDropManager.h"
#include "ui/lists/SwipeList.h"

#include <algorithm>

namespace economy {
namespace {

constexpr const char* kHintType = "hint_shop";

// A department at the entrance of the shop. With sub-categories its items stand on tabs.
struct ShopCategoryButton {
    ShopCategory Category{};
    std::vector<ShopCategory> SubCategories;
    std::string Icon;
    std::string Colour; // a name in content/styles/values.txt

    static const engine::Table kTable;
};

// Stands for a category as a tile, a tab or a bread crumb.
class ShopCategoryViewModel final : public engine::Component, public feedback::ITextToolTipProvider {
public:
    // The window sets this for each view it fills. While it is empty, a click does nothing.
    std::function<void()> Clicked;

    void Show(ShopCategory category, ShopCategory subCategory = ShopCategory::None)
    {
        // The narrower category gives the name, so a tab reads as its sub-category, while the
        // indicator below gets both. The lower-case name is part of the text key: `All` leads to
        // "shop_category_all".
        const ShopCategory named = subCategory == ShopCategory::None ? category : subCategory;
        _text->SetText(core::Loca::Get("shop_category_" + engine::ToLower(engine::NameOf(named))));
        if (_newIndicator) {
            _newIndicator->Category = category;
            _newIndicator->SubCategory = subCategory;
            _newIndicator->Refresh();
        }
    }

    void ShowTile(const ShopCategoryButton& button)
    {
        Show(button.Category);
        ui::SetIcon(_icon, button.Icon);
        _background->SetColour(ui::StyleColour(button.Colour));
    }

    void ShowCrumb(ShopCategory category, int index)
    {
        Show(category);
        // The first crumb has nothing before it that an arrow could come from.
        ui::SetShown(_arrow, index > 0);
    }

    std::string ToolTipTitle() const override { return _text->Text(); }
    std::string ToolTipText() const override { return {}; }

    // ShowCategory calls this while it fills the tabs, and a click on a tab calls ShowCategory. A
    // choice made here must not count as a click, or the two would go round in a circle.
    void SetChosen(bool isChosen) { _toggle->SetOnSilently(isChosen); }

    // The handler is copied before it runs. A click on a tab or crumb can give this very view a
    // new Clicked, which would destroy the running function together with what it has captured.
    void OnClick()
    {
        if (const auto clicked = Clicked) // The click may fill this view anew.
            clicked();
    }

    static const engine::Table kTable;

private:
    engine::Handle<engine::Label> _text;
    engine::Handle<engine::Image> _icon, _background;
    engine::Handle<engine::Object> _arrow;
    engine::Handle<engine::Toggle> _toggle;
    engine::Handle<ShopItemsNewIndicator> _newIndicator;
};

// Adds to a product's card why it cannot be bought, and whether it is new. The card can be lifted.
class ShopItemViewModel final : public engine::Component, public ui::IDragObjectDataProvider {
public:
    void Show(const ShopItem& item)
    {
        _card->Show(item);
        const model::Club& club = _changes->Club();
        // The lock goes before the limit, so exactly one of three things is shown below: the level
        // lock, the sold-out label or the buy button.
        const bool isLocked = GetLockedState(club, *item) == ShopItemLockedReason::MinLevel;
        const bool isSoldOut = !isLocked && GetRemainingBuyAmount(club, *item) < 1;
        _picture->SetGrey(isLocked && !item->IsLook());
        if (isLocked && item->IsLook()) { // Its picture has no colours of its own to lose.
            _picture->SetColour(ui::StyleColour("common"));
            _picture->SetSecond(ui::StyleColour("silver"));
        }
        // A mark on an item that is still locked stays hidden.
        _newIcon->SetActive(!isLocked && _shop->IsNew(item));
        _buyButton->GetObject().SetActive(!isLocked && !isSoldOut);
        _levelLock->SetActive(isLocked);
        _level->SetText(core::Loca::Get("shop_item_level", {{"level", item->ShopInfo->MinLevel}}));
        _soldOut->GetObject().SetActive(isSoldOut);
        _soldOut->SetText(core::Loca::Get(item->IsLook() ? "shop_item_owned" : "buy_locked_buy_limit"));
    }

    const ShopItem& Item() const { return _card->Product(); }

    // Gives the mark of the keys to the card's button. A card that is sold out has none.
    void Select()
    {
        // On a locked card the level lock takes the place of the buy button. On one that is sold
        // out the button is hidden, so the test below fails and the mark stays where it was.
        engine::Object& button = _levelLock->IsActiveSelf() ? *_levelLock : _buyButton->GetObject();
        if (button.IsActiveSelf())
            engine::Pointers::Current().Mark(button);
    }

    void ItemSelected()
    {
        // UpdateNewTag may send a message to listeners. The copy makes sure that the popup gets
        // the item that was pressed, whatever they do to the card.
        const ShopItem item = _card->Product();
        UpdateNewTag();
        _shop->ShowBuyPopup(item);
    }

    void UpdateNewTag()
    {
        // ToggleNew goes through the marks of the whole stock and sends a message, so it is spared
        // for an item that has no mark.
        if (_shop->IsNew(_card->Product()))
            _shop->ToggleNew(_card->Product(), false);
        _newIcon->SetActive(false);
    }

    // The std::any holds a ShopItem, so a receiver has to cast to exactly that type.
    std::any DragSource() const override { return _card->Product(); }

    // The picture of a look needs two colours, which the cursor does not have.
    engine::Ref<engine::Sprite> Sprite() const override
    {
        const ShopItem item = _card->Product();
        // A look without categories falls back on the card's picture, since back() must not be
        // called on an empty list. These are the product's own categories, not the departments in
        // its shop block.
        if (!item->IsLook() || item->Categories.empty())
            return _picture->Sprite();
        return engine::Sprite::Load(
            products::ProductUtils::GetProductCategoryImageName(item->Categories.back()));
    }

    // What the club neither owns nor can pay stays where it is, and the player is told what he lacks.
    bool MayDrag() const override
    {
        const model::Club& club = _changes->Club();
        const ShopItem item = _card->Product();
        // Looks are counted by what was bought and other products by what the club has. Owning one
        // is enough to drag it, even if the club could not pay for another.
        const bool isOwned =
            item->IsLook() ? GetBuyAmount(club, *item) > 0 : products::GetProductCount(club, item->Id) > 0;
        if (isOwned || !FindShortage(club, item->ShopInfo->Price))
            return true;
        // Asking has an effect here: a refusal shows a message. So call this when the player
        // really tries to drag, and not merely to find out.
        _payments->ShowFailMessage(PaymentFailure::Balance, item->ShopInfo->Price);
        return false;
    }

    static const engine::Table kTable;

private:
    engine::Handle<products::ProductCardView> _card;
    engine::Handle<engine::Image> _picture;
    engine::Handle<engine::Button> _buyButton;
    engine::Handle<engine::Object> _newIcon, _levelLock;
    engine::Handle<engine::Label> _level, _soldOut;
    core::EnsuredService<net::IChanges> _changes;
    core::EnsuredService<IPaymentManager> _payments;
    core::EnsuredService<IShopManager> _shop;
};

// Opens at its departments, each of which leads to its items.
class ShopWindow final : public ui::WindowFor<ShopWindowAction> {
public:
    // The way back leads to the departments first.
    bool GoBack() override
    {
        // Whether the entrance is active is the window's only record of where the player stands.
        // True means that the step back was used up here, and false leaves it to the caller.
        const bool isInside = !_entrance->IsActiveSelf();
        if (isInside)
            ClearFilter();
        return isInside;
    }

    void Open(const std::string& window) { ui::OpenWindow(*_bus.Service(), window); }

    // These hide the window and show it again, without the navigator.
    void Remember() { GetObject().SetActive(false); }
    void Restore() { GetObject().SetActive(true); }

    static const engine::Table kTable;

private:
    void Init() override
    {
        WindowFor::Init();
        for (auto& subscription : CloseWhenInterrupted(*this, *_bus.Service(), "BuyItemNotification"))
            AddSubscribtionForCleanup(std::move(subscription));
        // This and the next handler refresh the cards but leave _listed alone, so an item that has
        // just sold out keeps its place.
        On<BalanceChanged>([this](auto&) { _itemList->Refresh(); });
        On<products::ProductsChangedMessage>([this](auto&) { _itemList->Refresh(); });
        On<BuyItemMessage>([this](auto& message) { OnBuyItem(message.Item); });
        _categoryList->Show<ShopCategoryViewModel>(_mainCategories, [this](auto& view, auto& button) {
            view.ShowTile(button);
            view.Clicked = [this, &button] { ShowCategory(button); };
        });
        // The first action is worked through last, once the departments and the subscriptions are
        // there.
        OnWindowActionChanged();
    }

    void LateInit() override
    {
        WindowFor::LateInit();
        // The exchange reads the flag and sets it back to true, so a false skips the hint of one
        // opening. It stands first in the condition, so the flag is reset even when the window
        // opens among the items.
        if (std::exchange(_allowShowNextHint, true) && _entrance->IsActiveSelf())
            _bus->Publish(feedback::ShowHintMessage{this, feedback::HintConfig::Of(kHintType)});
    }

    void DeInit() override
    {
        WindowFor::DeInit();
        HideHint();
    }

    void HideHint()
    {
        // DeInit comes through here as well, so the bus is not taken for granted.
        if (_bus.Ensured())
            _bus->Publish(feedback::HideHintMessage{this, kHintType});
    }

    // The card that a search has found may come into sight only some frames later.
    void Update(float) override
    {
        if (!_selected)
            return;
        // If no row shows the item yet, _selected stays filled and the next frame tries again.
        for (ShopItemViewModel* const card : _itemList->Rows<ShopItemViewModel>()) {
            if (IsSelected(card->Item())) {
                // The search ends with the first matching card, even if that card is sold out and
                // takes no mark.
                _selected = nullptr;
                return card->Select();
            }
        }
    }

    bool IsSelected(const ShopItem& item) const { return item == _selected; }

    void OnBuyItem(const ShopItem& item)
    {
        // Any lock ends the request here, without a word to the player.
        if (GetLockedState(_changes->Club(), *item) != ShopItemLockedReason::Unlocked)
            return;
        // The mark goes as soon as the popup is asked for, whether or not the player then buys.
        _shop->ToggleNew(item, false);
        _itemList->Refresh();
        _shop->ShowBuyPopup(item);
    }

    void OnWindowActionChanged() override
    {
        // Starting from the entrance means that a search or a category that leads nowhere leaves
        // the departments in view, and not the previous listing.
        ClearFilter();
        if (!_windowAction)
            return;
        if (_windowAction->SearchId)
            NavigateToItem(_windowAction->SearchId);
        else if (!_windowAction->Categories.empty())
            NavigateToCategories(_windowAction->Categories);
        else if (_windowAction->Filter)
            ShowItems(_windowAction->Filter);
    }

    void ClearFilter()
    {
        // A search that is still waiting is dropped too, or Update would go on looking for its
        // card behind the entrance.
        _selected = nullptr;
        _entrance->SetActive(true);
        _shelves->SetActive(false);
        _tabs->GetObject().SetActive(false);
        _breadCrumbs->GetObject().SetActive(false);
    }

    // When the keys have pressed something that has gone, they go on at the first card of a list.
    void PassMarkTo(engine::Object& list)
    {
        engine::Pointers& pointers = engine::Pointers::Current();
        // A mark on something still active stays, and without the keyboard nothing is marked.
        // Selected() may be null, so it is tested before it is asked.
        if (pointers.IsKeyboardUsed() && !(pointers.Selected() && pointers.Selected()->IsActive()))
            pointers.MarkNearest({0, 0}, list);
    }

    // Without a sub-category the first tab is chosen, if there are tabs.
    void ShowCategory(const ShopCategoryButton& main, ShopCategory sub = ShopCategory::None)
    {
        std::vector<ShopCategory> path{ShopCategory::All, main.Category};
        // emplace_back returns the new entry, so `sub` becomes the chosen tab. A department with
        // tabs has the path All, department, tab. One without tabs stops at the department.
        if (!main.SubCategories.empty())
            sub = path.emplace_back(sub == ShopCategory::None ? main.SubCategories.front() : sub);
        _breadCrumbs->GetObject().SetActive(true);
        // Crumb 0 leads to the entrance, crumb 1 to the department with its first tab, and crumb 2
        // to its own tab. The click handlers outlive this call, so they hold the category and the
        // index by value but `main` by reference. Pass an entry of _mainCategories, never a local.
        _breadCrumbs->Show<ShopCategoryViewModel>(path, [&](auto& view, ShopCategory category, int index) {
            view.ShowCrumb(category, index);
            view.Clicked = [this, &main, category, index] {
                if (index == 0)
                    ClearFilter();
                else
                    ShowCategory(main, index == 1 ? ShopCategory::None : category);
            };
        });
        _tabs->GetObject().SetActive(!main.SubCategories.empty());
        _tabs->Show<ShopCategoryViewModel>(main.SubCategories, [&](auto& view, ShopCategory category) {
            view.Show(main.Category, category);
            // A click on a tab fills all the tabs again, and this takes the choice from the old
            // one.
            view.SetChosen(category == sub);
            view.Clicked = [this, &main, category] { ShowCategory(main, category); };
        });
        // An item has to carry both categories to be listed. Without tabs `sub` is None, which
        // lets all pass, and the department alone decides.
        ShowItems([&](const ShopItem& item) { return IsIn(item, main.Category) && IsIn(item, sub); });
    }

    // The order stays as it is until the next listing, so that no card jumps away under the pointer.
    void ShowItems(const std::function<bool(const ShopItem&)>& filter)
    {
        _selected = nullptr;
        _listed = _shop->GetItems();
        // The filter is used up here and not kept, so it may refer to locals of the caller. It
        // must not be empty, since calling an empty std::function throws.
        std::erase_if(_listed, std::not_fn(filter));
        _entrance->SetActive(false);
        _shelves->SetActive(true);
        HideHint(); // It would cover the cards.
        _itemList->Show<ShopItemViewModel>(_listed, [](auto& card, auto& item) { card.Show(item); });
        // This comes after the entrance has been hidden, because a tile that was pressed there
        // counts as gone only then.
        PassMarkTo(_itemList->GetObject());
    }

    void NavigateToItem(const core::MongoId& id)
    {
        // The whole stock is searched, not _listed, which may still be empty or hold another
        // department.
        const ShopItem item = core::FindById(_shop->GetItems(), id);
        if (!item || !NavigateToCategories(item->ShopInfo->Categories))
            return;
        _itemList->JumpToItem(static_cast<int>(std::ranges::find(_listed, item) - _listed.begin()));
        // This has to come after the navigation, because ShowItems clears _selected. Update takes
        // over from here.
        _selected = item;
    }

    // Returns false when no department has any of the categories.
    bool NavigateToCategories(const std::vector<ShopCategory>& wanted)
    {
        const auto subOf = [&](const ShopCategoryButton& main) {
            // The order of the tabs decides, not that of `wanted`: with tabs A and B and the wish
            // B, A, the result is A.
            const auto found = std::ranges::find_first_of(main.SubCategories, wanted);
            return found == main.SubCategories.end() ? ShopCategory::None : *found;
        };
        // A department's own category goes before a sub-category. If the first department has B as
        // a tab and the second is B itself, a wish for B opens the second.
        auto main = std::ranges::find_first_of(_mainCategories, wanted, {}, &ShopCategoryButton::Category);
        if (main == _mainCategories.end())
            main = std::ranges::find_if(
                _mainCategories, [&](auto& button) { return subOf(button) != ShopCategory::None; });
        if (main == _mainCategories.end())
            return false;
        ShowCategory(*main, subOf(*main));
        return true;
    }

    std::vector<ShopCategoryButton> _mainCategories; // They never change, so handlers may refer to them.
    engine::Handle<engine::Object> _entrance, _shelves;
    engine::Handle<ui::ListConfig> _categoryList, _tabs, _breadCrumbs;
    engine::Handle<ui::SwipeListConfig> _itemList;
    bool _allowShowNextHint = true; // Without it, the next opening has no hint.
    // NavigateToItem uses a position in this list to jump in the item list, so the two must keep
    // the same order.
    ShopItems _listed;
    ShopItem _selected; // what a search has found, until its button has the mark
    core::EnsuredService<net::IChanges> _changes;
    core::EnsuredService<IShopManager> _shop;
};

// The departments are not built in code: their fields come in through these names, and the list of
// them through "MainCategories" in the window's table.
const engine::Table ShopCategoryButton::kTable = engine::Describe<ShopCategoryButton>("ShopCategoryButton",
    {
        {"Category", &ShopCategoryButton::Category},
        {"SubCategories", &ShopCategoryButton::SubCategories},
        {"Icon", &ShopCategoryButton::Icon},
        {"Colour", &ShopCategoryButton::Colour},
    });

const engine::Table ShopCategoryViewModel::kTable =
    engine::Describe<ShopCategoryViewModel, engine::Component>("ShopCategoryViewModel",
        {
            {"Text", &ShopCategoryViewModel::_text},
            {"Icon", &ShopCategoryViewModel::_icon},
            {"Background", &ShopCategoryViewModel::_background},
            {"Arrow", &ShopCategoryViewModel::_arrow},
            {"Toggle", &ShopCategoryViewModel::_toggle},
            {"NewIndicator", &ShopCategoryViewModel::_newIndicator},
        },
        {{"OnClick", &ShopCategoryViewModel::OnClick}});

const engine::Table ShopItemViewModel::kTable = engine::Describe<ShopItemViewModel, engine::Component>(
    "ShopItemViewModel",
    {
        {"Card", &ShopItemViewModel::_card},
        {"Picture", &ShopItemViewModel::_picture},
        {"BuyButton", &ShopItemViewModel::_buyButton},
        {"NewIcon", &ShopItemViewModel::_newIcon},
        {"LevelLock", &ShopItemViewModel::_levelLock},
        {"Level", &ShopItemViewModel::_level},
        {"SoldOut", &ShopItemViewModel::_soldOut},
    },
    {{"ItemSelected", &ShopItemViewModel::ItemSelected}, {"UpdateNewTag", &ShopItemViewModel::UpdateNewTag}});

const engine::Table ShopWindow::kTable = engine::Describe<ShopWindow, ui::BaseWindow>("ShopWindow",
    {
        {"MainCategories", &ShopWindow::_mainCategories},
        {"Entrance", &ShopWindow::_entrance},
        {"Shelves", &ShopWindow::_shelves},
        {"CategoryList", &ShopWindow::_categoryList},
        {"Tabs", &ShopWindow::_tabs},
        {"BreadCrumbs", &ShopWindow::_breadCrumbs},
        {"ItemList", &ShopWindow::_itemList},
        {"AllowShowNextHint", &ShopWindow::_allowShowNextHint},
    },
    {
        {"Open", &ShopWindow::Open},
        {"Remember", &ShopWindow::Remember},
        {"Restore", &ShopWindow::Restore},
    });

}
}
