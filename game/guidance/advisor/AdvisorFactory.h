#pragma once

#include "park/entities/EntityFactory.h"

namespace comeback {
class IRewardCalendarManager;
}
namespace park {
class IInstanceManager;
}

namespace guidance {

struct AdvisorData { };

// Makes the advisor as a figure on the grounds. The factory manager does not know it, so whoever wants him
// builds one and adds `CreateEntity("advisor", {})` to the current instance.
class AdvisorFactory final : public park::DataEntityFactory<AdvisorData> {
public:
    AdvisorFactory(core::Service<park::IInstanceManager> instances, core::Service<core::IMessageBus> bus,
        core::Service<comeback::IRewardCalendarManager> calendar);

private:
    void AddModules(world::GameEntity& entity, const AdvisorData&) override;
    void ModifyEntity(world::GameEntity& entity, const AdvisorData&) override;

    core::Service<park::IInstanceManager> _instances;
    core::Service<comeback::IRewardCalendarManager> _calendar;
};

}
