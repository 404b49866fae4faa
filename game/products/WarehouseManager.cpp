/*
 * Lists the goods in the warehouse and keeps the marks of new entries. A ProductsChangedMessage
 * goes through OnChanged to ToggleNew, which writes the marks and publishes
 * NewWarehouseItemsMessage; a screen can call ToggleNew as well, to take a mark away. The list of
 * goods is not cached but built from the club at each call.
 */
#include "products/WarehouseManager.h"

#include "app/NewMarks.h"
#include "net/Changes.h"

#include <algorithm>

namespace products {
namespace {

bool IsGoods(const VOProductTemplate& product)
{
    return product.Has(ProductCategory::construction) || product.Has(ProductCategory::special);
}

class WarehouseManager final : public IWarehouseManager {
public:
    // It subscribes before any screen can, so screens find the marks up to date.
    WarehouseManager(core::Service<core::IMessageBus> bus, core::Service<net::IChanges> changes)
        : _bus(bus)
        , _changes(changes)
        , _changed(bus->Subscribe<ProductsChangedMessage>([this](auto& message) { OnChanged(message); }))
    {
    }

    std::vector<engine::Ref<VOUserProduct>> GetGoods() const override
    {
        const model::Club& club = _changes->Club();
        if (!club.User)
            return {};
        // This copies the list but not the entries, so the erasing and sorting below leave the
        // club's own order alone.
        std::vector<engine::Ref<VOUserProduct>> goods = club.User->Warehouse;
        std::erase_if(goods, [&](const auto& entry) {
            const auto product = FindProduct(club, entry->ProductId);
            return entry->Count < 1 || !product || !IsGoods(*product);
        });
        // An entry without a date counts as 0 and goes to the end; entries of the same time keep
        // their order in the warehouse.
        std::ranges::stable_sort(goods, std::greater(),
            [](const auto& entry) { return entry->LastUpdated ? entry->LastUpdated.ToLong() : 0; });
        return goods;
    }

    bool IsNew(const VOUserProduct& entry) const override { return _marks.Has(entry.Id); }

    void ToggleNew(const VOUserProduct& entry, bool isNew) override
    {
        // Without a change nothing is written or published, so a listener may call this again with
        // the same value.
        if (IsNew(entry) == isNew)
            return;
        // The marks are written for the whole warehouse at once, so each other entry has to answer
        // with the mark it already has.
        _marks.Set(_changes->Club().User->Warehouse,
            [&](const auto& other) { return other->Id == entry.Id ? isNew : IsNew(*other); });
        _bus->Publish(NewWarehouseItemsMessage{this});
    }

private:
    void OnChanged(const ProductsChangedMessage& message)
    {
        if (!message.Entry)
            return;
        const auto product = FindProduct(_changes->Club(), message.Entry->ProductId);
        const bool isMarked = product && (product->Has(ProductCategory::consumable) || IsGoods(*product));
        // A loss or an unchanged count takes the mark away: a Difference of 2 marks the entry, 0
        // or -1 unmarks it.
        ToggleNew(*message.Entry, isMarked && message.Difference > 0);
    }

    core::Service<core::IMessageBus> _bus;
    core::Service<net::IChanges> _changes;
    const app::NewMarks _marks{"new_warehouse_items"};
    // It is the last member, so it is made after the marks that its handler uses and destroyed
    // before them.
    engine::Subscription _changed;
};

}

std::unique_ptr<IWarehouseManager> MakeWarehouseManager(
    core::Service<core::IMessageBus> bus, core::Service<net::IChanges> changes)
{
    return std::make_unique<WarehouseManager>(bus, changes);
}

}
