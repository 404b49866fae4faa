#pragma once

#include "economy/ShopManager.h"
#include "products/ProductViews.h"

namespace economy {

// Shows what a level changes for a shop item, as styles/LevelUpItem: it is new, or more of it may be bought.
class LevelUpItemViewModel final : public engine::Component {
public:
    const ShopItem& Item() const { return _icon->Product(); }
    void Show(const ShopItem& item, int level); // Without an item it is hidden.

    static const engine::Table kTable;

private:
    engine::Handle<products::ProductImage> _icon;
    engine::Handle<engine::Label> _limit;
    engine::Handle<engine::Object> _limitBase, _newIcon;
    engine::Handle<feedback::PriceDisplayConfig> _price;
    core::EnsuredService<net::IChanges> _changes;
};

}
