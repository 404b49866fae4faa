#pragma once

#include "core/MessageBus.h"
#include "world/EntityModules.h"

#include <optional>
#include <string>
#include <vector>

namespace engine {
class Object;
}

namespace park_view {

// What an entity does in one render state. Texts that say nothing are empty.
struct MeshRenderInfo {
    std::string RenderState;
    std::string VisualState{};
    std::string Animation{};
    std::string NextState{}; // the visual state that follows when those two have played
    std::string Effect{};
    bool Interruptable = true;
};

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

    // The states are those that the components of the entity's definition name, and those that were added;
    // others are ignored. Setting the current one again replays its animation.
    std::string State() const override { return _state; }
    void SetState(const std::string& state) override;
    bool HasState(const std::string& state) const override;
    void AddStateInfo(MeshRenderInfo stateInfo) { _addedStates.push_back(std::move(stateInfo)); }
    std::optional<MeshRenderInfo> GetStateInfo(const std::string& state) const; // the first of that name

private:
    core::Service<core::IMessageBus> _messageBus;
    std::string _state;
    std::vector<MeshRenderInfo> _addedStates;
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
