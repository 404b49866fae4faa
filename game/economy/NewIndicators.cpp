#include "economy/NewIndicators.h"

#include "economy/ShopManager.h"
#include "products/WarehouseManager.h"

#include <algorithm>

namespace economy {

void NewGoodsIndicator::Init()
{
    NewIndicator::Init();
    On<NewShopItemsMessage>([this](auto&) { Refresh(); });
    On<products::NewWarehouseItemsMessage>([this](auto&) { Refresh(); });
}

const engine::Table ShopItemsNewIndicator::kTable = engine::Describe<ShopItemsNewIndicator, ui::NewIndicator>(
    "ShopItemsNewIndicator",
    {{"Category", &ShopItemsNewIndicator::Category}, {"SubCategory", &ShopItemsNewIndicator::SubCategory}});

int ShopItemsNewIndicator::CountNew() const
{
    const core::EnsuredService<IShopManager> shop;
    return static_cast<int>(
        std::ranges::count_if(shop.Ensured() ? shop->GetItems() : ShopItems(), [&](const ShopItem& item) {
            return shop->IsNew(item)
                && (Category == ShopCategory::None || (IsIn(item, Category) && IsIn(item, SubCategory)));
        }));
}

namespace {

// Counts the new things that the warehouse window lists.
class WarehouseItemsNewIndicator final : public NewGoodsIndicator {
public:
    static const engine::Table kTable;

private:
    int CountNew() const override
    {
        if (!_warehouse.Ensured())
            return 0;
        return static_cast<int>(std::ranges::count_if(
            _warehouse->GetGoods(), [this](const auto& entry) { return _warehouse->IsNew(*entry); }));
    }

    core::EnsuredService<products::IWarehouseManager> _warehouse;
};

const engine::Table WarehouseItemsNewIndicator::kTable =
    engine::Describe<WarehouseItemsNewIndicator, ui::NewIndicator>("WarehouseItemsNewIndicator");

}
}
