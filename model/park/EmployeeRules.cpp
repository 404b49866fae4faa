#include "model/park/EmployeeRules.h"

#include "engine/base/Text.h"
#include "model/Change.h"
#include "model/club/PlayerRules.h"

namespace park {
namespace {

constexpr int64_t kHour = 3600; // seconds

engine::Ref<VOEmployeeTemplate> FindTemplate(const model::Club& club, const core::MongoId& id)
{
    return core::FindById(club.Templates->Employees, id);
}

}

const engine::Table VOEmployeeTemplate::kTable = engine::Describe<VOEmployeeTemplate>("VOEmployeeTemplate",
    {
        {"_id", &VOEmployeeTemplate::Id},
        {"price", &VOEmployeeTemplate::Price},
        {"bonus", &VOEmployeeTemplate::Bonus},
        {"type", &VOEmployeeTemplate::Type},
    });

engine::Ref<VOEmployee> GetEmployee(const model::Club& club, EmployeeType type, const core::EpochTime& time)
{
    for (const engine::Ref<VOEmployee>& employee : club.User->Employees) {
        const engine::Ref<VOEmployeeTemplate> kind = FindTemplate(club, employee->TemplateId);
        if (kind && kind->Type == type && time.ToLong() < employee->ExpirationTime.ToLong())
            return employee;
    }
    return {};
}

int GetBonusForType(const model::Club& club, EmployeeType type, const core::EpochTime& time)
{
    const engine::Ref<VOEmployee> employee = GetEmployee(club, type, time);
    return employee ? FindTemplate(club, employee->TemplateId)->Bonus : 0;
}

const engine::Table BuyEmployeeRequest::kTable =
    model::DescribeChange<BuyEmployeeRequest, economy::Paid>("buyEmployee",
        {{"template_id", &BuyEmployeeRequest::TemplateId}, {"instance_id", &BuyEmployeeRequest::InstanceId}});

economy::PaymentFailure BuyEmployeeRequest::Check(const model::Club& club) const
{
    const bool isSound = FindTemplate(club, TemplateId) && !core::FindById(club.User->Employees, InstanceId);
    return isSound ? economy::PaymentFailure::None : economy::PaymentFailure::Invalid;
}

economy::Price BuyEmployeeRequest::Price(const model::Club& club) const
{
    return FindTemplate(club, TemplateId)->Price;
}

void BuyEmployeeRequest::Apply(model::Club& club)
{
    InstanceId = club.NewId(InstanceId);
    club::UpdateAllPlayerStamina(club);
    const int64_t hours = engine::ToInt64(club.Templates->Constant("employee_hire_hours"));
    club.User->Employees.push_back(engine::MakeRef<VOEmployee>(
        VOEmployee{InstanceId, TemplateId, core::EpochTime(club.Now.ToLong() + hours * kHour)}));
}

const engine::Table EmployeeExpiredCommand::kTable = model::DescribeChange<EmployeeExpiredCommand>(
    "employeeExpired", {{"employee_id", &EmployeeExpiredCommand::EmployeeId}});

void EmployeeExpiredCommand::Apply(model::Club& club)
{
    const engine::Ref<VOEmployee> employee = core::FindById(club.User->Employees, EmployeeId);
    if (!employee || club.Now.ToLong() < employee->ExpirationTime.ToLong())
        throw engine::Error("the club has no such employee whose time is over");
    club::UpdateAllPlayerStamina(club);
    std::erase(club.User->Employees, employee);
}

}
