#include "park/building/ShopEntityModule.h"

#include "model/economy/ShopChanges.h"
#include "model/products/WarehouseRules.h"
#include "net/Changes.h"

namespace park {

bool ShopEntityModule::MayBuy() const
{
    if (!Item)
        return false;
    const model::Club& club = _changes->Club();
    return products::GetProductCount(club, Item->Id) > 0
        || economy::GetBuyAmount(club, *Item)
        < economy::GetCurrentBuyLimit(club, *Item, club.User->CurrentLevel);
}

std::vector<park_view::ContextMenuButtonConfig> ShopEntityModule::GetButtonConfig()
{
    return {{.Icon = "icon_shop_orange", .Enabled = MayBuy()}};
}

}
