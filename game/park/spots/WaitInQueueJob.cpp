#include "park/spots/WaitInQueueJob.h"

#include "world/GameEntity.h"

namespace park {

WaitInQueueJob::WaitInQueueJob(QueuedActionSpot& spot, world::GameEntity& visitor)
    : FindPathJob(spot.PosInQueue(), MoveSpeed::Walk, nullptr, spot.OwnerPos())
    , _spot(&spot)
    , _visitor(&visitor)
{
    _distanceVarianceToTargetPosition = 0.5f;
    _waypointReach = 0.6f;
    spot.Enqueue(visitor);
    DoneForced = !spot.IsEnqueued(visitor);
}

void WaitInQueueJob::Update(world::GameEntity& entity, IAgentController& controller, float seconds)
{
    if (!_spot || !_spot->IsEnqueued(entity)) {
        DoneForced = true;
        return;
    }
    if (const glm::vec3 place = _spot->NewPosInQueue(entity); std::exchange(_finalGoal, place) != place)
        Plan();
    FindPathJob::Update(entity, controller, seconds);
}

void WaitInQueueJob::OnTargetReached(world::GameEntity& entity, IAgentController& controller)
{
    if (!_spot->CanExecuteAction(entity))
        return;
    std::exchange(_spot, nullptr)->ExecuteAction(entity, nullptr);
    FindPathJob::OnTargetReached(entity, controller);
}

void WaitInQueueJob::Stop(world::GameEntity& entity, IAgentController& controller)
{
    LeaveQueue();
    FindPathJob::Stop(entity, controller);
}

void WaitInQueueJob::LeaveQueue()
{
    if (const auto spot = std::exchange(_spot, nullptr))
        spot->Leave(_visitor);
}

}
