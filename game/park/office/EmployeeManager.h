#pragma once

#include "core/MessageBus.h"
#include "core/Services.h"
#include "model/park/EmployeeRules.h"

#include <memory>
#include <string>
#include <vector>

namespace net {
class IChanges;
}

namespace park {

// The staff. Somebody is hired with a BuyEmployeeRequest, and leaves by himself when his time is over.
class IEmployeeManager : public core::IService {
public:
    virtual engine::Ref<VOEmployee> GetEmployee(EmployeeType type) const = 0; // empty when none is hired
    virtual engine::Ref<VOEmployeeTemplate> GetTemplate(const VOEmployee& employee) const = 0;
    virtual std::vector<engine::Ref<VOEmployeeTemplate>> GetTemplates(EmployeeType type) const = 0;
    virtual int GetBonusForType(EmployeeType type) const = 0; // 0 when none is hired
};

std::unique_ptr<IEmployeeManager> MakeEmployeeManager(core::Service<net::IChanges>);

std::string NameTranslation(const VOEmployeeTemplate& employee);
std::string BonusTranslation(const VOEmployeeTemplate& employee);
std::string IconName(const VOEmployeeTemplate& employee);

}
