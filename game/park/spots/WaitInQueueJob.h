#pragma once

#include "park/spots/QueuedActionSpot.h"
#include "park/walking/PathJobs.h"

namespace park {

// Takes a place in the queue as soon as it is made, walks there, moves up, and ends when it has begun the
// spot's action. If it ends or is dropped before that, the visitor leaves the queue. A full queue cancels it,
// and so does a place that is on no path.
class WaitInQueueJob final : public FindPathJob {
public:
    WaitInQueueJob(QueuedActionSpot& spot, world::GameEntity& visitor);
    ~WaitInQueueJob() override { LeaveQueue(); }

    void Update(world::GameEntity& entity, IAgentController& controller, float seconds) override;
    void Stop(world::GameEntity& entity, IAgentController& controller) override;

private:
    void OnTargetReached(world::GameEntity& entity, IAgentController& controller) override;
    void LeaveQueue();

    engine::Handle<QueuedActionSpot> _spot; // until the action has taken over his place
    engine::Handle<world::GameEntity> _visitor;
};

}
