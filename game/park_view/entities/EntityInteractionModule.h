#pragma once

#include "core/MessageBus.h"
#include "world/EntityModules.h"
#include "world/GameEntityComponent.h"

#include <any>

namespace park {
class IInstanceManager;
}

namespace park_view {

// What the modules of an entity implement to hear of the pointer.

class IEntityClickedModule {
public:
    virtual ~IEntityClickedModule() = default;
    virtual bool EntityClicked(bool ownPark) = 0; // Returns whether it handled the click.
};

class IEntityHeldDownHandler {
public:
    virtual ~IEntityHeldDownHandler() = default;
    virtual void EntityHeldDown(world::Cell cell) = 0; // A drag has begun on the entity.
};

class IEntityDropHandler {
public:
    virtual ~IEntityDropHandler() = default;
    virtual bool MayDrop(const std::any& item) const = 0;
    virtual void HandleDrop(const std::any& item) = 0;
};

// While an item is dragged that it would take, an arrow bounces above its entity.
class IDragTargetEntityModule {
public:
    virtual ~IDragTargetEntityModule() = default;
    virtual bool MayDrop(const std::any& item) const = 0;
};

class IEntityDragOverHandler {
public:
    virtual ~IEntityDragOverHandler() = default;
    virtual void HandleDragOver(const std::any& item) = 0;
};

struct GameEntityClickedMessage : core::MessageBase {
    engine::Handle<world::GameEntity> Entity;
};

// Passes what the player does with an entity on to its other modules, and opens its context menu.
class EntityInteractionModule final : public world::IGameEntityModule, public world::IEntityInteraction {
public:
    EntityInteractionModule(
        core::Service<core::IMessageBus> bus, core::Service<park::IInstanceManager> instances)
        : _bus(bus)
        , _instances(instances)
    {
    }

    bool Interact(world::InteractionType type) override;
    bool MayDrop() const override;

private:
    bool HandleClick(world::InteractionType type);
    bool HandleDrop();
    bool HandleDragOver();
    bool HandleHeldDown();

    core::Service<core::IMessageBus> _bus;
    core::Service<park::IInstanceManager> _instances;
};

}
