#pragma once

#include "core/MessageBus.h"
#include "world/EntityModules.h"

#include <string>

namespace engine {
class Object;
}

namespace park_view {

// The look of an entity that is drawn with the models of its definition.
class MeshRenderModule final : public world::IRenderModule {
public:
    explicit MeshRenderModule(core::Service<core::IMessageBus> messageBus)
        : _messageBus(messageBus)
    {
    }

    // The model that was applied last. It is null until the frame after the entity was added, and stays null
    // where no frames run: rules never depend on it.
    engine::Handle<engine::Object> PrefabInstance;

    // The states are those that the components of the entity's definition name; others are ignored.
    std::string State() const override { return _state; }
    void SetState(const std::string& state) override;
    bool HasState(const std::string& state) const override;

private:
    core::Service<core::IMessageBus> _messageBus;
    std::string _state;
};

// Returns the entity's model, or null while it has none.
engine::Handle<engine::Object> ModelOf(const world::GameEntity& entity);

// A component anywhere in a model that shows something of the model's entity.
class IEntityView {
public:
    virtual ~IEntityView() = default;
    // Is called once, when the model stands below the entity's root object and is active.
    virtual void BindEntity(world::GameEntity& entity) = 0;
};

// A module that hears when its entity gets a model and before it loses it.
class IRenderListenerModule {
public:
    virtual ~IRenderListenerModule() = default;
    virtual void OnRendererInit() = 0;
    virtual void OnRendererDeInit() = 0;
};

}
