#pragma once

#include "model/core/MongoId.h"
#include "ui/BaseWindow.h"

namespace products {

// Opens the WarehouseWindow scrolled to the entry of one product.
struct WarehouseWindowAction : ui::BaseWindowAction {
    core::MongoId SearchId;
};

}
