#pragma once

#include "model/club/VOPlayer.h"
#include "ui/BaseWindow.h"

namespace products {

// Opens the InventoryWindow with the items that can be given to one footballer.
struct InventoryWindowAction : ui::BaseWindowAction {
    engine::Ref<club::VOPlayer> Player;
    core::MongoId ProductId; // what is chosen, at first and after a visit elsewhere; empty: the first one
};

}
