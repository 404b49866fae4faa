#pragma once

#include "park/spots/WorldActionSpot.h"

namespace park {

// Base of the spots at which visitors are served in the order of their arrival. Such a spot is never
// occupied: a WaitInQueueJob takes a place in its queue, and the visitor leaves that when his action has
// ended.
class QueuedActionSpot : public WorldActionSpot {
public:
    int QueueLength() const { return static_cast<int>(_visitorQueue.size()); }
    bool IsEnqueued(const world::GameEntity& visitor) const { return IndexOf(visitor) >= 0; }
    virtual void Enqueue(world::GameEntity& visitor); // One who is queued already keeps his place.
    void Leave(engine::Handle<world::GameEntity> visitor);
    bool CanExecuteAction(const world::GameEntity& visitor) const { return IndexOf(visitor) == 0; }

    glm::vec3 PosInQueue() const
    {
        return PlaceOf(QueueLength());
    } // Returns where the next to come will stand.
    glm::vec3 NewPosInQueue(const world::GameEntity& visitor) const { return PlaceOf(IndexOf(visitor)); }

    void ExecuteAction(world::GameEntity& entity, std::function<void()> onDone) override;
    void CancelAllJobs() override;

    static const engine::Table kTable;

private:
    virtual glm::vec3 PlaceOf(int index) const = 0;
    int IndexOf(const world::GameEntity& visitor) const; // Returns -1 for one who is not queued.

    std::vector<engine::Handle<world::GameEntity>> _visitorQueue;
};

// The visitors stand in a line. It runs along the world's -z, however the spot is turned.
class OrderedQueuedActionSpot : public QueuedActionSpot {
public:
    static const engine::Table kTable;

private:
    glm::vec3 PlaceOf(int index) const override;
};

// The visitors stand in a fan of rings, which opens towards the spot's own -z.
class UnorderedQueuedActionSpot final : public QueuedActionSpot {
public:
    int MaxVisitors = 30;
    float MaxSpreadAngle = 160; // degrees

    void Enqueue(world::GameEntity& visitor) override;
    bool MayInteract(const world::GameEntity& visitor) const override; // Nobody else may when it is full.

    static const engine::Table kTable;

private:
    glm::vec3 PlaceOf(int index) const override;
};

}
