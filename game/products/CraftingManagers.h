#pragma once

#include "core/MessageBus.h"
#include "core/Services.h"
#include "model/products/VOProductTemplate.h"

#include <memory>

namespace economy {
class IPaymentManager;
}
namespace net {
class IChanges;
}

// These two ask the player what should become of his parts, in place of the popup that is open. The rules are
// in model/products/CraftingChanges.h.
namespace products {

class IProductConverterManager : public core::IService {
public:
    // Offers to convert the full sets. Without one it offers the missing parts for dust, or else for gems.
    virtual void ConvertProduct(const engine::Ref<VOProductTemplate>& part) = 0;
};

class ICraftingManager : public core::IService {
public:
    // Offers to mill up to so many units of a product that has a crafting block.
    virtual void MillCraftable(const engine::Ref<VOProductTemplate>& craftable, int amount) = 0;
};

std::unique_ptr<IProductConverterManager> MakeProductConverterManager(
    core::Service<core::IMessageBus>, core::Service<net::IChanges>, core::Service<economy::IPaymentManager>);
std::unique_ptr<ICraftingManager> MakeCraftingManager(
    core::Service<core::IMessageBus>, core::Service<net::IChanges>);

}
