/*
 * Lists the goods of the shop, carries out purchases and sales, and keeps the marks of new items.
 * InitializeSelf picks the goods from the club's templates, and the listing and the marks work on
 * that stock, while limits and levels are read from the club at each call. Purchases go through
 * the payment manager and sales straight to the change service. Windows, effects and listeners
 * learn of the results through the message bus.
 */
#include "economy/ShopManager.h"

#include "app/NewMarks.h"
#include "core/InitializableService.h"
#include "core/Localization.h"
#include "economy/BalanceWidget.h"
#include "economy/PaymentManager.h"
#include "feedback/effects/VisualEffects.h"
#include "feedback/popups/PopupMessages.h"
#include "model/app/LevelChanges.h"
#include "model/products/WarehouseRules.h"
#include "products/ProductUtils.h"
#include "ui/Destinations.h"

#include <algorithm>
#include <map>

namespace economy {
namespace {

class ShopManager final : public IShopManager, public core::InitializableService {
public:
    ShopManager(core::Service<core::IMessageBus> bus, core::Service<net::IChanges> changes,
        core::Service<IPaymentManager> payments)
        : _bus(bus)
        , _changes(changes)
        , _payments(payments)
    {
    }

    int PriorityNum() const override { return 9; }

    ShopItems GetItems() const override
    {
        std::multimap<std::pair<Shelf, int>, ShopItem> sorted; // Equal ones keep their order.
        // The pair sorts by shelf first and by level second, so a new item of level 8 stands
        // before an available one of level 2.
        for (const ShopItem& item : _items)
            sorted.emplace(std::pair(ShelfOf(item), item->ShopInfo->MinLevel), item);
        ShopItems items;
        for (const auto& [place, item] : sorted)
            items.push_back(item);
        return items;
    }

    void OpenShop(const engine::Ref<ShopWindowAction>& windowAction) override
    {
        _bus->Publish(ui::Navigate{this, "ShopWindow", ui::NavigateAction::Show, ui::kPageMode,
            windowAction ? windowAction : engine::MakeRef<ShopWindowAction>()});
    }

    void ShowBuyPopup(const ShopItem& item, std::function<void()> bought) override
    {
        const auto data = engine::MakeRef<BuyItemNotificationData>();
        data->Title = core::Loca::Get("buy_item_popup_how_many");
        data->Item = item;
        // The amount and the lock are those of this moment. The data does not follow a balance
        // that changes while the popup is open.
        data->MaxBuyAmount = GetMaxPossibleBuyAmount(_changes->Club(), item->ShopInfo->Price);
        data->LockedState = GetLockedState(_changes->Club(), *item);
        data->BuyCommandAddedCallback = std::move(bought);
        _bus->Publish(feedback::ShowPopupMessage(this, {"BuyItemNotification", {}, data}));
    }

    bool BuyItem(const ShopItem& item, int amount, bool showConfirmation) override
    {
        // It is saved at once, so that a game that is killed does not take the goods back.
        constexpr auto kSend = net::IChanges::Send::Now;
        const BuyItemCommand purchase{.Id = item->Id, .Amount = amount};
        if (showConfirmation && item->ShopInfo->Price.UserConfirmationRequired()) {
            const core::LocaTokens tokens{
                {"item", products::ProductUtils::GetTranslation(item->Id)}, {"amount", amount}};
            const Confirmation question{core::Loca::Get("buy_shop_item_title"),
                core::Loca::Get("buy_shop_item_content", tokens),
                products::ProductUtils::GetProductImageName(*item)};
            // The callback may run after this call has returned, so it holds copies of the item
            // and the amount. It also holds `this`, so the manager has to outlive the question.
            _payments->ShowConfirmationPopup(
                purchase, question, [this, item, amount](auto&) { OnBought(item, amount); }, kSend);
            // This does not wait for the player's answer. It says whether the purchase passes its
            // check right now.
            return purchase.Check(_changes->Club()) == PaymentFailure::None;
        }
        if (!_payments->ExecuteRequest(purchase, kSend))
            return false;
        OnBought(item, amount);
        return true;
    }

    void SellItem(const ShopItem& item, int amount) override
    {
        _changes->Make(SellItemCommand{.Id = item->Id, .Amount = amount});
        // The price is widened before it is multiplied: 30,000,000 times 99 is 2,970,000,000,
        // which is more than a 32-bit int can hold.
        CollectMoney(
            *_bus, Currency::Default, int64_t{item->ShopInfo->SellPrice} * amount, feedback::kScreenMiddle);
    }

    bool IsNew(const ShopItem& item) const override { return _marks.Has(item->Id); }

    void ToggleNew(const ShopItem& item, bool isNew) override
    {
        // The predicate answers for the whole stock, so the other items have to give their present
        // mark, or this call would change theirs too.
        _marks.Set(_items, [&](const ShopItem& other) { return other == item ? isNew : IsNew(other); });
        _bus->Publish(NewShopItemsMessage{this});
    }

private:
    // The order of these values is the order of the listing, because GetItems sorts by them.
    enum class Shelf { New, Available, Exhausted, AboveTheLevel };

    void InitializeSelf() override
    {
        _items = _changes->Club().Templates->Products->Templates;
        // After this, each item in the stock has a shop block, which is why the other methods read
        // ShopInfo without a check. The block is tested first, so a missing one is not read for
        // its limit.
        std::erase_if(
            _items, [](const ShopItem& item) { return !item->ShopInfo || item->ShopInfo->BuyLimitMax < 1; });
        On<app::LevelUp>([this](auto& message) { MarkOpened(message.OldLevel, message.NewLevel.Level); });
        IsInitializedSelf = true;
    }

    // Both ways of buying end here, with and without a question. The effects show the price of the
    // whole amount, one for each total.
    void OnBought(const ShopItem& item, int amount)
    {
        for (const VOPrice& paid : item->ShopInfo->Price.Times(amount).Totals())
            PlayPaymentEffect(*_bus, paid.Currency, paid.Amount, feedback::kScreenMiddle);
        _bus->Publish(ShopItemBoughtMessage{this, item});
    }

    Shelf ShelfOf(const ShopItem& item) const
    {
        const model::Club& club = _changes->Club();
        // The mark is asked first, so a marked item stays in front even when it is sold out or
        // above the level.
        if (IsNew(item))
            return Shelf::New;
        if (club.User->CurrentLevel < item->ShopInfo->MinLevel)
            return Shelf::AboveTheLevel;
        return GetRemainingBuyAmount(club, *item) < 1 ? Shelf::Exhausted : Shelf::Available;
    }

    // A look that the club has found in a pack before is no news.
    void MarkOpened(int oldLevel, int newLevel)
    {
        _marks.Set(_items, [&](const ShopItem& item) {
            const products::ProductShopInfo& info = *item->ShopInfo;
            // A climb from level 4 to 7 opens the items of levels 5, 6 and 7, but not those of 4.
            // Marks from earlier climbs are kept.
            const bool hasOpened =
                !info.Categories.empty() && oldLevel < info.MinLevel && info.MinLevel <= newLevel;
            return IsNew(item) || (hasOpened && GetRemainingBuyAmount(_changes->Club(), *item) > 0);
        });
        _bus->Publish(NewShopItemsMessage{this});
    }

    core::Service<core::IMessageBus> _bus;
    core::Service<net::IChanges> _changes;
    core::Service<IPaymentManager> _payments;
    ShopItems _items; // in the order of the templates
    const app::NewMarks _marks{"new_shop_items"};
};

}

std::unique_ptr<IShopManager> MakeShopManager(core::Service<core::IMessageBus> bus,
    core::Service<net::IChanges> changes, core::Service<IPaymentManager> payments)
{
    return std::make_unique<ShopManager>(bus, changes, payments);
}

bool IsIn(const ShopItem& item, ShopCategory category)
{
    // `None` matches everything, so a listing without a sub-category can ask for both categories
    // in the same way. An item without a shop block stands in no other department.
    return category == ShopCategory::All || category == ShopCategory::None
        || (item->ShopInfo && std::ranges::count(item->ShopInfo->Categories, category) > 0);
}

}
