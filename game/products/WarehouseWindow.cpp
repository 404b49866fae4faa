/*
 * Lists the goods of the warehouse with a search and a filter, and sells them through a popup.
 * WarehouseWindow::Refresh builds the list: it fetches the goods, drops what does not match and
 * gives the rest to the cards. A click on a card opens SellProductNotification, whose Sell closes
 * it and asks a question, and only the answer to that calls the shop. The popup does not tell the
 * window of a sale; the window refreshes when a ProductsChangedMessage arrives.
 */
#include "core/Localization.h"
#include "economy/Interruptions.h"
#include "economy/ShopManager.h"
#include "engine/base/Text.h"
#include "engine/canvas/TextInput.h"
#include "engine/canvas/Toggle.h"
#include "feedback/Icons.h"
#include "feedback/PriceDisplayConfig.h"
#include "feedback/hints/HintMessages.h"
#include "feedback/popups/BaseNotification.h"
#include "net/Changes.h"
#include "products/ProductUtils.h"
#include "products/ProductViews.h"
#include "products/WarehouseManager.h"
#include "products/WarehouseWindowAction.h"
#include "triggers/UnlockManager.h"
#include "ui/drag/DragDropManager.h"
#include "ui/lists/SwipeList.h"
#include "ui/widgets/AmountPager.h"

#include <algorithm>

namespace products {
namespace {

using core::Loca;

constexpr const char* kHintType = "hint_warehouse";
// The card opens the popup by this name, and the window passes the same name to
// CloseWhenInterrupted, so the two must not drift apart.
constexpr const char* kSellPopup = "SellProductNotification";

// Returns the text in lower case, accented capitals of Western Europe included.
std::u32string Folded(const std::string& text)
{
    std::u32string letters = engine::ToCodePoints(engine::ToLower(text));
    for (char32_t& letter : letters) {
        // Moves the capitals up by the fixed distance of 0x20 to their small letters: 'É' (U+00C9)
        // becomes 'é' (U+00E9). Accents are not removed here, so they still count in a search.
        if (letter >= U'À' && letter <= U'Þ')
            letter += U'à' - U'À';
    }
    return letters;
}

struct SellProductNotificationData : feedback::BaseNotificationData {
    ui::WindowMode WindowMode() const override
    {
        return ui::WindowMode::ShowOverlay | ui::WindowMode::ShowBalance;
    }

    economy::ShopItem Product;
};

// Asks how many the player wants to sell, and then once more whether he is sure.
class SellProductNotification final : public feedback::AbstractNotification<SellProductNotificationData> {
public:
    // ProcessData calls this once for the first amount; later calls come by name through the
    // table. A unit price of 50 and an amount of 3 give a total of 150.
    void RefreshTotalSellPrice()
    {
        _totalSellPrice->SetPrice(UnitPrice().Times(_amountPager->CurrentAmount()));
    }

    void Sell()
    {
        // Sell closes the popup itself, so a second click that arrives afterwards ends here and
        // does not ask the question twice.
        if (!IsOpen())
            return;
        const int amount = _amountPager->CurrentAmount();
        const std::string item = std::to_string(amount) + " x " + ProductUtils::GetTranslation(_product->Id);
        // The shop, the product and the amount are captured by value and `this` is not, because
        // the popup is closed before the player answers. The amount sold is thus the one named in
        // the question, whatever happens to the pager later.
        const auto sell = [shop = _shop.Service(), product = _product, amount](
                              auto&) { shop->SellItem(product, amount); };
        const feedback::ShowTextMessageYesNo question(this,
            Loca::Get("sell_item_confirmation_text", {{"item", item}}),
            Loca::Get("sell_item_confirmation_title"), feedback::Icons::ICON_SHOP, sell,
            {UnitPrice().Times(amount)}, feedback::PopupFlag::Default, feedback::Question::Loss);
        // The question is built before this, while the popup still has its data, and published
        // after it, so that it does not open on top of the popup it follows.
        Close();
        _bus->Publish(question);
    }

    static const engine::Table kTable;

private:
    void ProcessData(const SellProductNotificationData& data) override
    {
        // This comes first, because UnitPrice() and everything below read _product.
        _product = data.Product;
        _frame->SetIcon(ProductUtils::GetProductImageName(*_product));
        _frame->SetText(ProductUtils::GetDescriptionTranslation(_product->Id));
        _productCardView->Show(_product);
        _baseSellPrice->SetPrice(UnitPrice());
        // The club's count bounds what can be sold. The pager has to be set up before the total is
        // worked out, since RefreshTotalSellPrice reads the amount from it.
        _amountPager->Init(1, GetProductCount(_changes->Club(), _product->Id), 1);
        RefreshTotalSellPrice();
    }

    // Needs a product with ShopInfo. OnClick of the card sees to that by not opening the popup for
    // others.
    economy::VOPrice UnitPrice() const { return {economy::Currency::Default, _product->ShopInfo->SellPrice}; }

    engine::Handle<ProductCardView> _productCardView;
    engine::Handle<feedback::PriceDisplayConfig> _baseSellPrice, _totalSellPrice;
    engine::Handle<ui::AmountPager> _amountPager;
    economy::ShopItem _product;
    core::EnsuredService<net::IChanges> _changes;
    core::EnsuredService<economy::IShopManager> _shop;
};

// The card of one entry of the warehouse. It can be lifted.
class WarehouseProductViewModel final : public engine::Component, public ui::IDragObjectDataProvider {
public:
    void Show(const engine::Ref<VOUserProduct>& entry)
    {
        _entry = entry;
        // The card is filled first, because the sell button below asks it for the product. The
        // entry must not be null and its product must be known; GetGoods lists only entries whose
        // product was found.
        _card->ShowEntry(entry);
        _newIcon->SetActive(_warehouse->IsNew(*entry));
        _sellButton->SetActive(_card->Product()->ShopInfo.has_value());
    }

    void OnClick()
    {
        // ShopInfo is tested first, so the feature's lock is asked about only for a product that
        // can be sold at all.
        if (!_card->Product()->ShopInfo || !_unlocks->Require(triggers::UnlockableFeature::SellItems))
            return;
        // Opening the sale counts as having seen the entry, even if the player then sells nothing.
        UpdateNewTag();
        const auto data = engine::MakeRef<SellProductNotificationData>();
        data->Title = Loca::Get("sell_item_popup_how_many");
        data->Product = _card->Product();
        _bus->Publish(feedback::ShowPopupMessage(this, {kSellPopup, {}, data}));
    }

    void UpdateNewTag()
    {
        _warehouse->ToggleNew(*_entry, false);
        // The icon is switched off by hand, because the window does not subscribe to the message
        // that ToggleNew publishes and would not redraw the card for it.
        _newIcon->SetActive(false);
    }

    // A receiver has to cast this to exactly engine::Ref<VOUserProduct>, as std::any converts
    // nothing.
    std::any DragSource() const override { return _entry; }
    engine::Ref<engine::Sprite> Sprite() const override
    {
        return ProductUtils::GetProductImageSprite(*_card->Product());
    }

    static const engine::Table kTable;

private:
    engine::Handle<ProductCardView> _card;
    engine::Handle<engine::Object> _newIcon, _sellButton;
    engine::Ref<VOUserProduct> _entry;
    core::EnsuredService<core::IMessageBus> _bus;
    core::EnsuredService<IWarehouseManager> _warehouse;
    core::EnsuredService<triggers::IUnlockManager> _unlocks;
};

// A box in the menu of the filter.
struct CategoryFilter {
    economy::ShopCategory Category{};
    engine::Handle<engine::Toggle> Toggle;

    static const engine::Table kTable;
};

// Lists what the club keeps only to sell it. Search and filter exclude each other.
class WarehouseWindow final : public ui::WindowFor<WarehouseWindowAction> {
public:
    void OnSearchTextChanged()
    {
        // The toggles are switched off silently so that they do not report back one by one; the
        // single Refresh below covers them all.
        for (const CategoryFilter& filter : _filters)
            filter.Toggle->SetOnSilently(false);
        Refresh(ui::ListPlace::Start);
    }

    void ClearSearchFilter()
    {
        _searchInput->SetText("");
        Refresh(ui::ListPlace::Start);
    }

    void ToggleFilterWindow() { _filterMenu->SetActive(!_filterMenu->IsActiveSelf()); }

    bool GoBack() override
    {
        // This is read before the menu is closed. With an open menu the first step back closes it
        // and returns true; the next one finds it closed and returns false.
        const bool isFiltering = _filterMenu->IsActiveSelf();
        _filterMenu->SetActive(false);
        return isFiltering;
    }

    static const engine::Table kTable;

private:
    void Init() override
    {
        WindowFor::Init();
        // The subscriptions are moved into the window's cleanup, so they outlive this loop and end
        // with the window.
        for (auto& subscription : economy::CloseWhenInterrupted(*this, *_bus.Service(), kSellPopup))
            AddSubscribtionForCleanup(std::move(subscription));
        // The place is kept, so that selling something far down does not throw the player back to
        // the start of the list.
        On<ProductsChangedMessage>([this](auto&) { Refresh(ui::ListPlace::Keep); });
        On<feedback::PopupOpenedMessage>([this](auto&) { _filterMenu->SetActive(false); });
        _filterMenu->SetActive(false);
        // This fills the list for the first time. It comes before OnWindowActionChanged, because
        // its return to the start would undo the jump to an entry.
        ClearSearchFilter();
        OnWindowActionChanged();
    }

    void LateInit() override
    {
        WindowFor::LateInit();
        _bus->Publish(feedback::ShowHintMessage{this, feedback::HintConfig::Of(kHintType)});
    }

    void DeInit() override
    {
        WindowFor::DeInit();
        // The bus is tested here, unlike in LateInit, so closing the window without one just skips
        // the message.
        if (_bus.Ensured())
            _bus->Publish(feedback::HideHintMessage{this, kHintType});
    }

    void OnWindowActionChanged() override
    {
        // Init calls this too, so a window opened with a SearchId jumps at once; without one the
        // list stays where it is.
        if (_windowAction && _windowAction->SearchId)
            NavigateToItem(_windowAction->SearchId);
    }

    // Search and filter are cleared first, because they might hide the entry.
    void NavigateToItem(const core::MongoId& id)
    {
        _searchInput->SetText("");
        OnSearchTextChanged();
        // With the search empty and the filter off, Refresh has dropped nothing, so a position in
        // this list is also the position on the screen.
        const std::vector<engine::Ref<VOUserProduct>> goods = _warehouse->GetGoods();
        const auto found = std::ranges::find_if(goods, [&](auto& entry) { return entry->ProductId == id; });
        _list->JumpToItem(static_cast<int>(found - goods.begin()));
    }

    bool IsFiltered() const
    {
        return std::ranges::any_of(
            _filters, [](const CategoryFilter& filter) { return filter.Toggle->IsOn(); });
    }

    bool Matches(const VOUserProduct& entry) const
    {
        const auto product = FindProduct(_changes->Club(), entry.ProductId);
        // While a toggle is on, the search text is not looked at. One matching category is enough,
        // so a second toggle widens the list and does not narrow it.
        if (IsFiltered())
            return std::ranges::any_of(_filters, [&](const CategoryFilter& filter) {
                return filter.Toggle->IsOn() && economy::IsIn(product, filter.Category);
            });
        // Both sides are folded, so case does not matter, and the text may stand anywhere in the
        // translated name. An empty search is found in every name and lets all entries through.
        // The product is not tested for null, because GetGoods has dropped entries without one.
        return Folded(ProductUtils::GetTranslation(product->Id)).find(Folded(_searchInput->Text()))
            != std::u32string::npos;
    }

    void Refresh(ui::ListPlace place)
    {
        std::vector<engine::Ref<VOUserProduct>> goods = _warehouse->GetGoods();
        // This is chosen before the goods are thinned out: an empty list here means that there are
        // no goods at all, while one that becomes empty below means that nothing matched.
        _emptyText->SetText(Loca::Get(goods.empty() ? "warehouse_empty" : "warehouse_nothing_found"));
        std::erase_if(goods, [this](const auto& entry) { return !Matches(*entry); });
        const bool isSearching = !_searchInput->Text().empty();
        _clearSearchButton->SetActive(isSearching);
        _searchIcon->SetActive(!isSearching);
        // The icon stands for both ways of narrowing the list, so a search lights it even with all
        // toggles off.
        _filterActiveIcon->SetActive(isSearching || IsFiltered());
        _list->Show<WarehouseProductViewModel>(
            goods, [](auto& card, auto& entry) { card.Show(entry); }, place);
    }

    engine::Handle<ui::SwipeListConfig> _list;
    engine::Handle<engine::TextInput> _searchInput;
    engine::Handle<engine::Object> _clearSearchButton, _searchIcon, _filterMenu, _filterActiveIcon;
    engine::Handle<engine::Label> _emptyText;
    std::vector<CategoryFilter> _filters;
    core::EnsuredService<net::IChanges> _changes;
    core::EnsuredService<IWarehouseManager> _warehouse;
};

// Sell has no caller in the class itself; it is reached by its name in the second list, as is
// RefreshTotalSellPrice after the first total.
const engine::Table SellProductNotification::kTable =
    engine::Describe<SellProductNotification, feedback::BaseNotification>("SellProductNotification",
        {
            {"ProductCardView", &SellProductNotification::_productCardView},
            {"BaseSellPrice", &SellProductNotification::_baseSellPrice},
            {"TotalSellPrice", &SellProductNotification::_totalSellPrice},
            {"AmountPager", &SellProductNotification::_amountPager},
        },
        {{"Sell", &SellProductNotification::Sell},
            {"RefreshTotalSellPrice", &SellProductNotification::RefreshTotalSellPrice}});

const engine::Table WarehouseProductViewModel::kTable =
    engine::Describe<WarehouseProductViewModel, engine::Component>("WarehouseProductViewModel",
        {
            {"Card", &WarehouseProductViewModel::_card},
            {"NewIcon", &WarehouseProductViewModel::_newIcon},
            {"SellButton", &WarehouseProductViewModel::_sellButton},
        },
        {{"OnClick", &WarehouseProductViewModel::OnClick},
            {"UpdateNewTag", &WarehouseProductViewModel::UpdateNewTag}});

const engine::Table CategoryFilter::kTable = engine::Describe<CategoryFilter>(
    "CategoryFilter", {{"Category", &CategoryFilter::Category}, {"Toggle", &CategoryFilter::Toggle}});

// The second list makes methods callable by name. ToggleFilterWindow has no other caller here, so
// renaming its entry would cut the menu off.
const engine::Table WarehouseWindow::kTable =
    engine::Describe<WarehouseWindow, ui::BaseWindow>("WarehouseWindow",
        {
            {"List", &WarehouseWindow::_list},
            {"SearchInput", &WarehouseWindow::_searchInput},
            {"ClearSearchButton", &WarehouseWindow::_clearSearchButton},
            {"SearchIcon", &WarehouseWindow::_searchIcon},
            {"FilterMenu", &WarehouseWindow::_filterMenu},
            {"FilterActiveIcon", &WarehouseWindow::_filterActiveIcon},
            {"EmptyText", &WarehouseWindow::_emptyText},
            {"Filters", &WarehouseWindow::_filters},
        },
        {
            {"OnSearchTextChanged", &WarehouseWindow::OnSearchTextChanged},
            {"ClearSearchFilter", &WarehouseWindow::ClearSearchFilter},
            {"ToggleFilterWindow", &WarehouseWindow::ToggleFilterWindow},
        });

}
}
