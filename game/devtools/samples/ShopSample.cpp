/*
 * Sample components for trying out shop and warehouse screens by hand. One makes a product card
 * draggable, one is a window whose list of warehouse goods is paired with a discard action, and
 * one opens a chosen window or popup once the loading screen is hidden. A drag carries a product
 * with its count, the discard handler turns that into a popup asking for an amount, and only the
 * confirmed amount becomes a command on the shared changes service. The two shop popups run on
 * made-up data and send no such command.
 */
#include "core/Localization.h"
#include "economy/ExchangeBoosterpointsNotification.h"
#include "economy/SellFromSlotNotification.h"
#include "feedback/popups/PopupMessages.h"
#include "model/products/CraftingChanges.h"
#include "model/products/WarehouseRules.h"
#include "net/Changes.h"
#include "products/AmountNotifications.h"
#include "products/DragProductControl.h"
#include "products/ProductAmountViews.h"
#include "products/ProductUtils.h"
#include "ui/Destinations.h"
#include "ui/LoadingScreenMessages.h"
#include "ui/lists/SwipeList.h"

namespace devtools {
namespace {

using core::Loca;
using products::ProductCount;

// Lets the product of the card beside it be dragged.
class SampleProductSource final : public engine::Component, public ui::IDragObjectDataProvider {
public:
    std::any DragSource() const override
    {
        // The std::any holds a ProductCount, the same type that TrashWindow::Discard takes, so the
        // two must change together. The count is looked up when the drag source is asked for, not
        // when the card is drawn.
        return ProductCount{Product(), products::GetProductCount(_changes->Club(), Product()->Id)};
    }
    engine::Ref<engine::Sprite> Sprite() const override
    {
        return products::ProductUtils::GetProductImageSprite(*Product());
    }
    engine::Ref<ui::DragDropControle> DragControle() const override
    {
        return engine::MakeRef<products::DragProductControl>();
    }

    static const engine::Table kTable;

private:
    const economy::ShopItem& Product() const
    {
        return GetObject().Get<products::ProductCardView>()->Product();
    }

    core::EnsuredService<net::IChanges> _changes;
};

// Lists all that lies in the warehouse above a trash, which really throws it away.
class TrashWindow final : public ui::BaseWindow {
public:
    static const engine::Table kTable;

private:
    // The list is drawn once here and again on each ProductsChangedMessage, so nothing else in
    // this class has to redraw it after a discard.
    void Init() override
    {
        BaseWindow::Init();
        On<products::ProductsChangedMessage>([this](auto&) { Refresh(); });
        Refresh();
    }

    void Refresh()
    {
        // This is a copy of the list, so dropping the empty entries below changes what is
        // displayed and not the user's warehouse.
        auto entries = _changes->Club().User->Warehouse;
        std::erase_if(entries, [](const auto& entry) { return entry->Count < 1; });
        _list->Show<products::ProductCardView>(
            entries, [](auto& card, auto& entry) { card.ShowEntry(entry); }, ui::ListPlace::Keep);
    }

    // Nothing is removed at the drop itself. The count that was dragged becomes the upper limit of
    // the popup, so dropping a stack of 5 lets up to 5 be chosen.
    void Discard(const ProductCount& dropped)
    {
        const auto data = engine::MakeRef<products::AmountNotificationData>();
        data->Title = Loca::Get("sample_discard_title");
        data->Content = Loca::Get("sample_discard_text");
        data->Product = dropped.Product;
        data->MaxAmount = dropped.Count;
        // The callback captures the service and the product's id instead of the window, so it does
        // not depend on the window when the player confirms.
        data->OnConfirmed = [changes = _changes.Service(), id = dropped.Product->Id](int amount) {
            changes->Make(products::RemoveProductsCommand{.ProductId = id, .Amount = amount});
        };
        _bus->Publish(feedback::ShowPopupMessage(this, {"DiscardProductNotification", {}, data}));
    }

    engine::Handle<ui::SwipeListConfig> _list;
    core::EnsuredService<net::IChanges> _changes;
};

// The value comes from the "Shows" entry of the component's table. Init treats whatever is neither
// Trash nor Exchange as SellFromSlot, so a new kind needs a branch of its own there.
NAMED_ENUM(ShopSampleKind, Trash, Exchange, SellFromSlot)

// Opens a window or a popup that the game itself never opens, as soon as the game has started.
class ShopSample final : public ui::ViewModelBehavior {
public:
    static const engine::Table kTable;

private:
    void Init() override
    {
        ViewModelBehavior::Init();
        // Opening waits for this message, so that the window or popup does not appear while the
        // loading screen is still up.
        On<ui::LoadingScreenHiddenMessage>([this](auto&) {
            if (_shows == ShopSampleKind::Trash)
                ui::OpenWindow(*_bus.Service(), "TrashWindow");
            else if (_shows == ShopSampleKind::Exchange)
                ShowExchange();
            else
                ShowSellFromSlot();
        });
    }

    void ShowExchange()
    {
        const auto data = engine::MakeRef<economy::ExchangeBoosterpointsNotificationData>();
        data->Title = Loca::Get("purchase_error_balance_booster_point_title");
        data->RemainingBoosterPoints = 6;
        _bus->Publish(feedback::ShowPopupMessage(this, {"ExchangeBoosterpointsNotification", {}, data}));
    }

    // Nothing is sold; a second popup says what the first has handed over.
    void ShowSellFromSlot()
    {
        const auto data = engine::MakeRef<economy::SellFromSlotNotificationData>();
        data->Title = Loca::Get("sell_item_popup_how_many");
        // Only the product id is filled in, for this item belongs to no real warehouse. The price
        // and the limit of 3 are sample values too.
        data->Item = engine::MakeRef<products::VOUserProduct>();
        data->Item->ProductId = "product_souvenir_scarf";
        data->BuyPrice = economy::VOPrice{economy::Currency::Premium, 2};
        data->MaxSellAmount = 3;
        // The callback holds the bus and not this component. For an amount of 2 the text is "2 x "
        // followed by the translated name of the item.
        data->ExcecutionCommand = [bus = _bus.Service()](const economy::ShopItem& item, int amount) {
            const std::string goods =
                std::to_string(amount) + " x " + products::ProductUtils::GetTranslation(item->Id);
            bus->Publish(feedback::ShowTextMessage(&*bus, goods, Loca::Get("sample_sold_title"),
                products::ProductUtils::GetProductImageName(*item)));
        };
        _bus->Publish(feedback::ShowPopupMessage(this, {"SellFromSlotNotification", {}, data}));
    }

    ShopSampleKind _shows{};
};

const engine::Table SampleProductSource::kTable =
    engine::Describe<SampleProductSource, engine::Component>("SampleProductSource");

const engine::Table TrashWindow::kTable = engine::Describe<TrashWindow, ui::BaseWindow>(
    "TrashWindow", {{"List", &TrashWindow::_list}}, {{"Discard", &TrashWindow::Discard}});

const engine::Table ShopSample::kTable =
    engine::Describe<ShopSample, ui::ViewModelBehavior>("ShopSample", {{"Shows", &ShopSample::_shows}});

}
}
