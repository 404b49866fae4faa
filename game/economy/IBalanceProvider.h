#pragma once

#include "core/MessageBus.h"
#include "core/Services.h"
#include "economy/IBasePrice.h"
#include "model/economy/BalanceRules.h"

#include <cstdint>

namespace economy {

// What the player owns.
class IBalanceProvider : public core::IService {
public:
    // None when so many can be paid.
    virtual PaymentFailure HasSufficientBalance(const IBasePrice& price, uint32_t amount) = 0;
};

}
