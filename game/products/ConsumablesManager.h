#pragma once

#include "core/MessageBus.h"
#include "core/Services.h"
#include "model/products/ConsumeProductCommand.h"

#include <memory>

namespace net {
class IChanges;
}

namespace products {

// Uses drinks, contracts, trainings and skill items on footballers.
class IConsumablesManager : public core::IService {
public:
    // Returns whether one item of the product was used. When it is of no use to him, a popup says why.
    virtual bool Consume(const core::MongoId& productId, const club::VOPlayer& player) = 0;
};

std::unique_ptr<IConsumablesManager> MakeConsumablesManager(
    core::Service<core::IMessageBus>, core::Service<net::IChanges>);

}
