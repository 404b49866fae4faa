#pragma once

#include "core/MessageBus.h"
#include "core/Services.h"
#include "economy/IBasePrice.h"
#include "engine/base/Enum.h"

#include <cstdint>

namespace economy {

// Why something cannot be paid.
NAMED_ENUM(PaymentFailure, None, Level, Balance, BalancePremium, Invalid, NoPriceSelected, Connection,
    MissingProducts)

// What the player owns is another amount now.
struct BalanceChanged : core::MessageBase { };

// What the player owns.
class IBalanceProvider : public core::IService {
public:
    // None when so many can be paid.
    virtual PaymentFailure HasSufficientBalance(const IBasePrice& price, uint32_t amount) = 0;
};

}
