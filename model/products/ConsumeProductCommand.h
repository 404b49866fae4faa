#pragma once

#include "model/Club.h"
#include "model/triggers/VOAction.h"

namespace products {

struct VOProductTemplate;

// An item of the warehouse was used on a footballer.
struct ProductConsumedMessage : core::MessageBase {
    engine::Ref<VOProductTemplate> Consumable;
};

// Uses up one item of the warehouse on a footballer for whom all its effects are good.
struct ConsumeProductCommand {
    core::MongoId PlayerId;
    core::MongoId ProductId;
    triggers::ActionParams ActionParams;
    int Amount = 1; // No other is allowed.

    void Apply(model::Club& club);
    static const engine::Table kTable;
};

}
