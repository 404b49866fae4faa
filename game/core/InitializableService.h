#pragma once

#include "core/Initializer.h"

#include <vector>

namespace core {

// Base of most services. InitializeSelf starts the service: it subscribes, asks the server for data, and sets
// IsInitializedSelf, at once or when the answer is there.
class InitializableService : public IInitializable {
public:
    int PriorityNum() const override { return 0; }
    bool IsInitialized() const final { return IsInitializedSelf; }
    void Initialize() final;
    void DeInitialize() final;

protected:
    // Services of this or an earlier phase that must be ready before InitializeSelf runs.
    virtual std::vector<Service<IService>> Dependencies() { return {}; }
    virtual void InitializeSelf() = 0;
    virtual void DeInitializeSelf() { }

    // Calls the handler with each such message until de-initialisation. An optional filter follows it.
    template <class M, class... Handlers>
    void On(Handlers... handlers)
    {
        AddSubscribtionForCleanup(
            ServiceLocator::Instance()->GetService<IMessageBus>()->Subscribe<M>(std::move(handlers)...));
    }
    // Keeps the subscription until de-initialisation.
    void AddSubscribtionForCleanup(engine::Subscription subscription);

    bool IsInitializedSelf = false;

private:
    bool _initializing = false;
    std::vector<Service<IInitializable>> _waitingForDependencies;
    engine::Subscription _subscription; // while it waits
    std::vector<engine::Subscription> _subscriptions;
};

}
