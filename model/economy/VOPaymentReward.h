#pragma once

#include "model/core/MongoId.h"
#include "model/triggers/VOAction.h"

namespace economy {

// A set of rewards that can come with a payment.
struct VOPaymentReward {
    core::MongoId Id;
    triggers::Actions Actions;
    triggers::Actions SpecialActions;

    static const engine::Table kTable;
};

// Names such a set, and how many times it is granted.
struct PaymentRewardEntry {
    core::MongoId PaymentRewardId;
    int AmountFactor = 0;

    static const engine::Table kTable;
};

}
