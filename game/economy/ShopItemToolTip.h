#pragma once

#include "economy/ShopManager.h"
#include "feedback/tooltips/ToolTipManager.h"

#include <string>
#include <utility>

namespace economy {

// The tooltip that names a shop item with its price, and says why the club cannot buy it.
struct ShopItemToolTipConfig final : feedback::IToolTipConfig {
    ShopItemToolTipConfig(ShopItem item, feedback::BaseToolTipTrigger* trigger)
        : Item(std::move(item))
    {
        Trigger = trigger;
    }

    std::string PrefabName() const override { return "ShopItemToolTip"; }

    ShopItem Item;
};

}
