#pragma once

#include "engine/base/Values.h"
#include "model/core/EpochTime.h"
#include "model/core/MongoId.h"
#include "model/economy/VOPaymentPackage.h"

namespace economy {

// An offer that is open to the player for a while.
struct VOSpecialOffer {
    core::MongoId Id; // that of its template
    core::EpochTime OfferExpirationTime;
    PaymentItemCategory OfferType{};
    bool IsNew = false;
    int BuyCount = 0;
    bool Expiring = false; // reported as over

    // Returns the same offer as it is before anybody has seen or bought it.
    VOSpecialOffer Clone() const { return {Id, OfferExpirationTime, OfferType}; }

    static const engine::Table kTable;
};

}
