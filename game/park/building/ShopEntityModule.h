#pragma once

#include "economy/ShopManager.h"
#include "park_view/marks/ContextMenuMessages.h"
#include "world/EntityModules.h"

namespace net {
class IChanges;
}

namespace park {

// The shop's button in the menu of a tile. The shop sells no tiles, so it has no item, is pale and does
// nothing.
class ShopEntityModule final : public world::IGameEntityModule, public park_view::IContextMenuButtonProvider {
public:
    explicit ShopEntityModule(core::Service<net::IChanges> changes)
        : _changes(changes)
    {
    }

    economy::ShopItem Item;

    bool MayBuy() const; // Returns whether the club has a unit of the item or may still buy one.
    std::vector<park_view::ContextMenuButtonConfig> GetButtonConfig() override;

private:
    core::Service<net::IChanges> _changes;
};

}
