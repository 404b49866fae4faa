#pragma once

#include "core/MessageBus.h"
#include "core/Services.h"
#include "feedback/popups/NotificationData.h"
#include "model/economy/ShopChanges.h"
#include "ui/BaseWindow.h"

#include <functional>
#include <memory>
#include <vector>

namespace net {
class IChanges;
}

namespace economy {

class IPaymentManager;

using ShopItem = engine::Ref<products::VOProductTemplate>; // a product with a shop block
using ShopItems = std::vector<ShopItem>;

// Items have got or lost their marks.
struct NewShopItemsMessage : core::MessageBase { };

struct ShopItemBoughtMessage : core::MessageBase {
    ShopItem Item;
};

// Asks the open shop window for the buy popup of an item. It does nothing for one that is locked.
struct BuyItemMessage : core::MessageBase {
    ShopItem Item;
};

struct ShopItemWrapper {
    ShopItem Item;
};

// Says where the shop window opens. The first of the three that is filled counts.
struct ShopWindowAction : ui::BaseWindowAction {
    core::MongoId SearchId;
    std::vector<ShopCategory> Categories;
    std::function<bool(const ShopItem&)> Filter;
};

// The data of BuyItemNotification, which asks how many.
struct BuyItemNotificationData : feedback::BaseNotificationData {
    ui::WindowMode WindowMode() const override
    {
        return ui::WindowMode::ShowOverlay | ui::WindowMode::ShowBalance;
    }

    ShopItem Item;
    int MaxBuyAmount = 0; // The item's buy limit lowers it further.
    ShopItemLockedReason LockedState = ShopItemLockedReason::Unlocked;
    std::function<void()> BuyCommandAddedCallback; // It runs after the purchase, and only if there was one.
};

// Sells products, buys them back, and marks those as new that a level has opened. Limits and locks are
// answered by the functions of model/economy/ShopChanges.h.
class IShopManager : public core::IService {
public:
    // Returns what is for sale in the order of the shelves: the new first, then what can be bought, by level.
    virtual ShopItems GetItems() const = 0;

    // Without an action the window opens at its departments.
    virtual void OpenShop(const engine::Ref<ShopWindowAction>& windowAction = {}) = 0;
    virtual void ShowBuyPopup(const ShopItem& item, std::function<void()> bought = {}) = 0;
    // Returns false after it has told why not. With `showConfirmation` it asks before it spends gems, and
    // then returns true whatever the answer will be.
    virtual bool BuyItem(const ShopItem& item, int amount, bool showConfirmation = false) = 0;
    virtual void SellItem(const ShopItem& item, int amount) = 0;

    virtual bool IsNew(const ShopItem& item) const = 0;
    virtual void ToggleNew(const ShopItem& item, bool isNew) = 0;
};

std::unique_ptr<IShopManager> MakeShopManager(
    core::Service<core::IMessageBus>, core::Service<net::IChanges>, core::Service<IPaymentManager>);

// Returns whether the item stands in that department. Every item stands in `All` and in `None`.
bool IsIn(const ShopItem& item, ShopCategory category);

}
