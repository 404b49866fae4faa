#pragma once

#include "core/MessageBus.h"
#include "world/EntityManager.h"
#include "world/EntityModules.h"

namespace world {

struct EntityMovedMessage : core::MessageBase {
    engine::Handle<GameEntity> Entity;
    Cell Old; // anchors
    Cell New;
    CellSet OldOccupiedCells;
};

struct EntityRotatedMessage : core::MessageBase {
    engine::Handle<GameEntity> Entity;
    CellSet OldOccupiedCells;
};

struct EntityDeformedMessage : core::MessageBase {
    engine::Handle<GameEntity> Entity;
    CellSet OldOccupiedCells;
};

// It looks different now.
struct EntityStateChangedMessage : core::MessageBase {
    engine::Handle<GameEntity> Entity;
};

// After they were added.
struct EntitiesAddedMessage : core::MessageBase {
    world::Entities Entities;
    std::string Layer;
};

// While they are still registered and whole.
struct EntitiesRemovedMessage : core::MessageBase {
    world::Entities Entities;
};

// Tells the bus, and so the entity managers, of every move, turn and new shape of its entity. Factories add
// it when the entity has its place already.
class SpatialStatePublisherModule final : public IGameEntityModule, public ISpatialStateListener {
public:
    explicit SpatialStatePublisherModule(core::Service<core::IMessageBus> messageBus)
        : _messageBus(messageBus)
    {
    }

    void OnSpatialMoved(Cell old, Cell current, const CellSet& oldOccupiedCells) override
    {
        _messageBus->Publish(EntityMovedMessage{this, Owner(), old, current, oldOccupiedCells});
    }
    void OnSpatialRotated(const CellSet& oldOccupiedCells, float) override
    {
        _messageBus->Publish(EntityRotatedMessage{this, Owner(), oldOccupiedCells});
    }
    void OnDeformed(const CellSet& oldOccupiedCells) override
    {
        _messageBus->Publish(EntityDeformedMessage{this, Owner(), oldOccupiedCells});
    }

private:
    core::Service<core::IMessageBus> _messageBus;
};

}
