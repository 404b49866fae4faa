#pragma once

#include "core/Services.h"

namespace park {

// What the club earns while time passes.
class IIncomeProvider : public core::IService {
public:
    virtual void CollectIncome() = 0;
};

}
