#pragma once

#include "core/MessageBus.h"
#include "core/Services.h"
#include "model/products/WarehouseRules.h"

#include <memory>
#include <vector>

namespace net {
class IChanges;
}

namespace products {

// An entry has got or lost its mark.
struct NewWarehouseItemsMessage : core::MessageBase { };

// Marks consumables and goods as new when they come into the warehouse. What lies there is answered and
// changed by the functions of model/products/WarehouseRules.h.
class IWarehouseManager : public core::IService {
public:
    // Returns the entries that the warehouse window lists, the newest first.
    virtual std::vector<engine::Ref<VOUserProduct>> GetGoods() const = 0;

    virtual bool IsNew(const VOUserProduct& entry) const = 0;
    virtual void ToggleNew(const VOUserProduct& entry, bool isNew) = 0;
};

std::unique_ptr<IWarehouseManager> MakeWarehouseManager(
    core::Service<core::IMessageBus>, core::Service<net::IChanges>);

}
