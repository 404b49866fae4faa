#include "park/office/EmployeeManager.h"

#include "core/InitializableService.h"
#include "core/Localization.h"
#include "engine/base/Text.h"
#include "match_flow/GameManager.h"
#include "net/Changes.h"
#include "park/ParkSimulator.h"

namespace park {
namespace {

// The game lets an employee go so many seconds after his time, when it is over by the server's clock too.
constexpr int64_t kFarewell = 3;

class EmployeeManager final : public IEmployeeManager, public core::InitializableService {
public:
    explicit EmployeeManager(core::Service<net::IChanges> changes)
        : _changes(changes)
    {
    }

    engine::Ref<VOEmployee> GetEmployee(EmployeeType type) const override
    {
        const model::Club& club = _changes->Club();
        return park::GetEmployee(club, type, club.Now);
    }

    engine::Ref<VOEmployeeTemplate> GetTemplate(const VOEmployee& employee) const override
    {
        return core::FindById(_changes->Club().Templates->Employees, employee.TemplateId);
    }

    std::vector<engine::Ref<VOEmployeeTemplate>> GetTemplates(EmployeeType type) const override
    {
        std::vector<engine::Ref<VOEmployeeTemplate>> templates = _changes->Club().Templates->Employees;
        std::erase_if(templates, [&](const auto& kind) { return kind->Type != type; });
        return templates;
    }

    int GetBonusForType(EmployeeType type) const override
    {
        const model::Club& club = _changes->Club();
        return park::GetBonusForType(club, type, club.Now);
    }

private:
    void InitializeSelf() override
    {
        On<GameTickMessage>([this](auto&) { DismissExpired(); });
        IsInitializedSelf = true;
    }

    void DismissExpired()
    {
        if (_games.Ensured() && _games->GetCurrentGame())
            return;
        const model::Club& club = _changes->Club();
        for (const engine::Ref<VOEmployee>& employee : std::vector(club.User->Employees)) {
            if (club.Now.ToLong() >= employee->ExpirationTime.ToLong() + kFarewell)
                _changes->Make(EmployeeExpiredCommand{employee->Id}, net::IChanges::Send::WithTheOthers, {},
                    net::LogRefusal);
        }
    }

    core::Service<net::IChanges> _changes;
    core::EnsuredService<match_flow::IGameManager> _games;
};

}

std::unique_ptr<IEmployeeManager> MakeEmployeeManager(core::Service<net::IChanges> changes)
{
    return std::make_unique<EmployeeManager>(changes);
}

std::string NameTranslation(const VOEmployeeTemplate& employee)
{
    return core::Loca::Get("employee_" + employee.Id.Value() + "_name");
}

std::string BonusTranslation(const VOEmployeeTemplate& employee)
{
    return core::Loca::Get("employee_" + employee.Id.Value() + "_bonus_text");
}

std::string IconName(const VOEmployeeTemplate& employee)
{
    return "icon_employee_" + employee.Id.Value();
}

}
