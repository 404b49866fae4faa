#include "core/Activation.h"

#include "core/Initializer.h"
#include "core/Updater.h"

namespace core {

engine::Subscription ActivateRoles(ServiceManager& services, const IConfig& config)
{
    return services.Activated.Subscribe([&services, &config](IService& built) {
        if (const auto configurable = dynamic_cast<IConfigurable*>(&built))
            configurable->Configure(config);
        if (const auto updatable = dynamic_cast<IUpdatable*>(&built))
            updatable->SetUpdater(services.GetService<IUpdater>());
        if (const auto initializable = dynamic_cast<IInitializable*>(&built))
            services.GetService<IInitializer>()->RegisterInitializable(*initializable);
    });
}

}
