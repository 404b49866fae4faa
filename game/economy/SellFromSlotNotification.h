#pragma once

#include "economy/ShopManager.h"
#include "model/products/VOUserProduct.h"

#include <functional>
#include <optional>
#include <string>

namespace economy {

using SellFromSlotDelegate = std::function<void(const ShopItem& item, int amount)>;

// The data of SellFromSlotNotification, which asks how many a buyer gets. The popup itself sells nothing.
struct SellFromSlotNotificationData : feedback::BaseNotificationData {
    engine::Ref<products::VOUserProduct> Item; // of a product with a shop block
    std::string BuyerId;
    std::optional<VOPrice> BuyPrice; // For one unit. Without it, the buyer pays what the shop would.
    std::optional<int> MaxSellAmount; // A slot never takes more than 99.
    SellFromSlotDelegate ExcecutionCommand; // It may be empty.
};

}
