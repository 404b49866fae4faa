#pragma once

#include "core/InitializableService.h"
#include "park/InstanceManager.h"
#include "park/entities/FactoryManager.h"

namespace guidance {

class IHintsManager : public core::IService { };

// The service of the advisor's figure, which has nothing to do but to start and to stop. It is not
// registered: the bubble of the hints works without it.
class HintsManager final : public IHintsManager, public core::InitializableService {
public:
    explicit HintsManager(core::Service<park::IInstanceManager> instances)
        : _instanceManager(instances)
    {
    }

private:
    void InitializeSelf() override
    {
        _factoryManager = core::ServiceLocator::Instance()->GetService<park::IFactoryManager>();
        IsInitializedSelf = true;
    }

    core::Service<park::IInstanceManager> _instanceManager;
    core::Service<park::IFactoryManager> _factoryManager;
};

}
