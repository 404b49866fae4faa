#include "park/spots/QueuedActionSpot.h"

#include "engine/scene/Object.h"
#include "park/agents/AgentModule.h"
#include "world/GameEntity.h"

#include <glm/trigonometric.hpp>

#include <algorithm>
#include <array>
#include <cmath>

namespace park {
namespace {

constexpr float kLineSpacing = 1.25f;
constexpr std::array kVisitorsPerRing{4, 11, 15, 19, 23, 27};

size_t CalcRingNumber(int index)
{
    for (size_t ring = 0; ring < kVisitorsPerRing.size(); ++ring) {
        index -= kVisitorsPerRing[ring];
        if (index < 1)
            return ring;
    }
    return 0;
}

}

const engine::Table QueuedActionSpot::kTable =
    engine::Describe<QueuedActionSpot, WorldActionSpot>("QueuedActionSpot");

const engine::Table OrderedQueuedActionSpot::kTable =
    engine::Describe<OrderedQueuedActionSpot, QueuedActionSpot>("OrderedQueuedActionSpot");

const engine::Table UnorderedQueuedActionSpot::kTable =
    engine::Describe<UnorderedQueuedActionSpot, QueuedActionSpot>("UnorderedQueuedActionSpot",
        {
            {"MaxVisitors", &UnorderedQueuedActionSpot::MaxVisitors},
            {"MaxSpreadAngle", &UnorderedQueuedActionSpot::MaxSpreadAngle},
        });

// Visitors who have gone are not counted.
int QueuedActionSpot::IndexOf(const world::GameEntity& visitor) const
{
    int index = 0;
    for (const auto& queued : _visitorQueue) {
        if (queued.Get() == &visitor)
            return index;
        if (queued)
            ++index;
    }
    return -1;
}

void QueuedActionSpot::Enqueue(world::GameEntity& visitor)
{
    if (!IsEnqueued(visitor))
        _visitorQueue.push_back(&visitor);
}

void QueuedActionSpot::Leave(engine::Handle<world::GameEntity> visitor)
{
    std::erase_if(_visitorQueue, [&](const auto& queued) { return !queued || queued == visitor; });
}

void QueuedActionSpot::ExecuteAction(world::GameEntity& entity, std::function<void()> onDone)
{
    const Claim place = MakeClaim([spot = engine::Handle(this), visitor = engine::Handle(&entity)] {
        if (spot)
            spot->Leave(visitor);
    });
    WorldActionSpot::ExecuteAction(entity, EndingWith(place, std::move(onDone)));
}

void QueuedActionSpot::CancelAllJobs()
{
    for (const auto& visitor : std::exchange(_visitorQueue, {})) {
        if (visitor)
            visitor->GetModule<AgentModule>()->CancelCurrentJob();
    }
    WorldActionSpot::CancelAllJobs();
}

glm::vec3 OrderedQueuedActionSpot::PlaceOf(int index) const
{
    return WorldPos() - glm::vec3(0, 0, kLineSpacing * static_cast<float>(index));
}

void UnorderedQueuedActionSpot::Enqueue(world::GameEntity& visitor)
{
    if (QueueLength() < MaxVisitors)
        QueuedActionSpot::Enqueue(visitor);
}

bool UnorderedQueuedActionSpot::MayInteract(const world::GameEntity& visitor) const
{
    return QueuedActionSpot::MayInteract(visitor) && (QueueLength() < MaxVisitors || IsEnqueued(visitor));
}

// The last visitor of each ring stands at its first place, so the fifth shares the spot with the first.
glm::vec3 UnorderedQueuedActionSpot::PlaceOf(int index) const
{
    const size_t ring = CalcRingNumber(index);
    int place = index;
    for (size_t inner = 0; inner <= ring; ++inner) {
        if (place >= kVisitorsPerRing[inner])
            place -= kVisitorsPerRing[inner];
    }
    const float radius = static_cast<float>(ring) + static_cast<float>(place % 4) * 0.2f;
    const float share = static_cast<float>(place) / static_cast<float>(kVisitorsPerRing[ring]);
    const glm::vec3 forward = Transform().Forward(), spot = WorldPos();
    const float angle =
        glm::radians(270 + (share - 0.5f) * MaxSpreadAngle) - std::atan2(forward.x, forward.z);
    return {spot.x + std::cos(angle) * radius, 0, spot.z + std::sin(angle) * radius};
}

}
