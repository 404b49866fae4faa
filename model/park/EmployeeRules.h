#pragma once

#include "model/Club.h"
#include "model/economy/BalanceRules.h"
#include "model/park/VOEmployee.h"
#include "model/park/VOEmployeeTemplate.h"

namespace park {

// Returns the first employee of that type whose time is not over at that moment; empty when there is none.
engine::Ref<VOEmployee> GetEmployee(const model::Club& club, EmployeeType type, const core::EpochTime& time);
// Returns the bonus of that employee, or 0.
int GetBonusForType(const model::Club& club, EmployeeType type, const core::EpochTime& time);

// Hires somebody for "employee_hire_hours".
struct BuyEmployeeRequest : economy::Paid {
    core::MongoId TemplateId;
    core::MongoId InstanceId; // is made up when it is empty

    economy::PaymentFailure Check(const model::Club& club) const;
    economy::Price Price(const model::Club& club) const;
    void Apply(model::Club& club);
    static const engine::Table kTable;
};

// An employee whose time is over leaves the list. His bonus has ended with his time.
struct EmployeeExpiredCommand {
    core::MongoId EmployeeId;

    void Apply(model::Club& club);
    static const engine::Table kTable;
};

}
