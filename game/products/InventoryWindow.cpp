#include "core/Localization.h"
#include "engine/canvas/Label.h"
#include "engine/canvas/Toggle.h"
#include "engine/text/TextBlock.h"
#include "feedback/effects/EffectsHelper.h"
#include "feedback/sound/Sounds.h"
#include "model/club/ClubMessages.h"
#include "model/products/WarehouseRules.h"
#include "net/Changes.h"
#include "products/ConsumablesManager.h"
#include "products/InventoryWindowAction.h"
#include "products/ProductViews.h"
#include "products/WarehouseManager.h"
#include "ui/lists/SwipeList.h"

#include <algorithm>
#include <optional>

namespace products {
namespace {

using core::Loca;
using Entry = engine::Ref<VOUserProduct>;

// One consumable in the list.
class ConsumableViewModel final : public engine::Component {
public:
    engine::Handle<ProductCardView> Card;
    engine::Handle<engine::Object> NewIndicator, Chosen;
    Entry Product;

    void OnSelectItem() { GetObject().SendUpwards("OnItemSelected", Entry(Product)); }

    static const engine::Table kTable;
};

const engine::Table ConsumableViewModel::kTable =
    engine::Describe<ConsumableViewModel, engine::Component>("ConsumableViewModel",
        {
            {"Card", &ConsumableViewModel::Card},
            {"NewIndicator", &ConsumableViewModel::NewIndicator},
            {"Chosen", &ConsumableViewModel::Chosen},
        },
        {{"OnSelectItem", &ConsumableViewModel::OnSelectItem}});

// What the club can give to one footballer, and the chosen thing beside it.
class InventoryWindow final : public ui::WindowFor<InventoryWindowAction> {
public:
    void Refresh()
    {
        _list->Show<ConsumableViewModel>(ListedItems(), [this](ConsumableViewModel& cell, const Entry& item) {
            cell.Card->Show(ProductIn(item));
            cell.NewIndicator->SetActive(_warehouse->IsNew(*item));
            cell.Chosen->SetActive(item == _selected);
            cell.Product = item;
        });
    }

    void UseItem()
    {
        if (!IsOpen() || !_selected || !_windowAction)
            return;
        if (!_consumables->Consume(_selected->ProductId, *_windowAction->Player))
            return;
        feedback::Sounds::PlaySound(feedback::Sounds::UPGRADE);
        feedback::EffectsHelper::PlayParticles(
            *_bus.Service(), "InputModeFinishedEffect", _detail->Transform().Position());
        _bus->Publish(club::RefreshPlayersMessage{this});
        OnCloseClicked();
    }

    static const engine::Table kTable;

private:
    void Init() override
    {
        WindowFor::Init();
        const engine::Ref<club::VOPlayer> player = _windowAction ? _windowAction->Player : nullptr;
        _title->SetText(
            player ? Loca::Get("inventory_title", {{"name", engine::WithoutMarkup(player->Name)}}) : "");
        const Entry wanted = WantedItem();
        std::optional<club::PlayerQuality> quality;
        if (wanted)
            quality = ProductIn(wanted)->ConsumableQuality();
        else if (player)
            quality = player->PlayerQuality;
        (quality ? _qualityToggles.at(static_cast<size_t>(*quality)) : _allToggle)->SetOn(true);
        const std::vector<Entry> items = ListedItems();
        Choose(wanted || items.empty() ? wanted : items.front());
        Refresh();
        _closed = _bus->Subscribe<ui::WindowClosedMessage>([this](auto&) { ResetNewProducts(); });
    }

    // The marks go by whichever way the player leaves, but not when the game ends.
    void ResetNewProducts()
    {
        _closed.End();
        for (const Entry& item : Consumables())
            _warehouse->ToggleNew(*item, false);
    }

    engine::Ref<VOProductTemplate> ProductIn(const Entry& item) const
    {
        return FindProduct(_changes->Club(), item->ProductId);
    }

    std::vector<Entry> Consumables() const
    {
        std::vector<Entry> items = _changes->Club().User->Warehouse;
        std::erase_if(items, [this](const Entry& item) {
            const auto product = ProductIn(item);
            return item->Count < 1 || !product || !product->Has(ProductCategory::consumable);
        });
        return items;
    }

    std::vector<Entry> ListedItems() const
    {
        const std::optional<club::PlayerQuality> quality = SelectedQuality();
        std::vector<Entry> items = Consumables();
        std::erase_if(items,
            [&](const Entry& item) { return quality && ProductIn(item)->ConsumableQuality() != quality; });
        return items;
    }

    // Returns what the action names, if the club has any of it.
    Entry WantedItem() const
    {
        const std::vector<Entry> items = Consumables();
        const auto found = std::ranges::find_if(items, [this](const Entry& item) {
            return _windowAction && item->ProductId == _windowAction->ProductId;
        });
        return found == items.end() ? nullptr : *found;
    }

    std::optional<club::PlayerQuality> SelectedQuality() const
    {
        const auto on =
            std::ranges::find_if(_qualityToggles, [](const auto& toggle) { return toggle->IsOn(); });
        if (on == _qualityToggles.end())
            return {};
        return static_cast<club::PlayerQuality>(on - _qualityToggles.begin());
    }

    void Choose(const Entry& item)
    {
        _selected = item;
        _nothing->SetActive(!item);
        _detail->Show(item ? ProductIn(item) : nullptr);
        if (item)
            _amount->SetText(Loca::Get("inventory_amount", {{"amount", item->Count}}));
    }

    void Select(const Entry& item)
    {
        Choose(item);
        if (_windowAction)
            _windowAction->ProductId = item->ProductId;
        _warehouse->ToggleNew(*item, false);
        _list->Refresh();
    }

    engine::Handle<engine::Label> _title, _amount;
    engine::Handle<engine::Toggle> _allToggle;
    std::vector<engine::Handle<engine::Toggle>> _qualityToggles; // Bronze, silver and gold.
    engine::Handle<ui::SwipeListConfig> _list;
    engine::Handle<ProductCardView> _detail;
    engine::Handle<engine::Object> _nothing; // It replaces the detail until something is chosen.
    core::EnsuredService<IConsumablesManager> _consumables;
    core::EnsuredService<IWarehouseManager> _warehouse;
    core::EnsuredService<net::IChanges> _changes;
    Entry _selected;
    engine::Subscription _closed;
};

const engine::Table InventoryWindow::kTable =
    engine::Describe<InventoryWindow, ui::BaseWindow>("InventoryWindow",
        {
            {"Title", &InventoryWindow::_title},
            {"AllToggle", &InventoryWindow::_allToggle},
            {"QualityToggles", &InventoryWindow::_qualityToggles},
            {"ConsumableListConfig", &InventoryWindow::_list},
            {"SelectedItem", &InventoryWindow::_detail},
            {"Amount", &InventoryWindow::_amount},
            {"Nothing", &InventoryWindow::_nothing},
        },
        {{"Refresh", &InventoryWindow::Refresh}, {"UseItem", &InventoryWindow::UseItem},
            {"OnItemSelected", &InventoryWindow::Select}});

}
}
