#include "core/InitializableService.h"

#include <utility>

namespace core {

void InitializableService::Initialize()
{
    if (_initializing || IsInitializedSelf)
        return;
    _initializing = true;
    for (const Service<IService>& dependency : Dependencies()) {
        if (!dependency)
            throw engine::NullReference(
                engine::TypeName(typeid(*this)) + " waits for a service that nobody has registered");
        _waitingForDependencies.push_back(dynamic_cast<IInitializable&>(*dependency));
    }
    for (const Service<IInitializable>& dependency : _waitingForDependencies) {
        if (!dependency->IsInitialized())
            dependency->Initialize();
    }
    std::erase_if(
        _waitingForDependencies, [](const auto& dependency) { return dependency->IsInitialized(); });
    if (_waitingForDependencies.empty()) {
        InitializeSelf();
        return;
    }
    const Service<IMessageBus> bus = ServiceLocator::Instance()->GetService<IMessageBus>();
    _subscription = bus->Subscribe<InitializedMessage>([this](auto& message) {
        if (std::erase(_waitingForDependencies, message.InitializedObject)
            && _waitingForDependencies.empty()) {
            _subscription.End();
            InitializeSelf();
        }
    });
}

void InitializableService::DeInitialize()
{
    _subscription.End();
    _waitingForDependencies.clear();
    DeInitializeSelf();
    for (engine::Subscription& subscription : std::exchange(_subscriptions, {}))
        subscription.End();
    _initializing = false;
    IsInitializedSelf = false;
}

void InitializableService::AddSubscribtionForCleanup(engine::Subscription subscription)
{
    _subscriptions.push_back(std::move(subscription));
}

}
