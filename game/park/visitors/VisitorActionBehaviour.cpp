#include "park/visitors/VisitorActionBehaviour.h"

#include "core/Collections.h"
#include "park/spots/WaitInQueueJob.h"
#include "world/GameEntity.h"

#include <random>

namespace park {
namespace {

constexpr glm::vec3 kHalfCell(0.5f, 0, 0.5f);

bool IsFiledAt(const PathManager& paths, const IActionSpot& spot, world::Cell cell)
{
    const auto isIt = [&](const IActionSpot& filed) { return &filed == &spot; };
    return static_cast<bool>(paths.FindActionSpotIn({cell.X(), cell.Y(), 1, 1}, isIt));
}

}

void VisitorActionBehaviour::FillQueue(
    JobQueue& animationJobs, world::GameEntity& owner, float, IAgentController&)
{
    const engine::Handle<NavRect> rect = _pathManager->GetNavRectContainingCell(owner.Spatial->Cell());
    if (std::exchange(_hasJustActed, false))
        _actedIn = rect;
    if (!rect || rect == _actedIn || !animationJobs.empty())
        return;
    _actedIn = nullptr;
    const auto spot = _pathManager->FindActionSpotIn(rect->Area(), [&](const IActionSpot& candidate) {
        return candidate.IsFreeFor(owner)
            && std::bernoulli_distribution(candidate.Chance())(core::CosmeticRandom());
    });
    if (spot)
        animationJobs.push_back(Visit(spot, owner));
}

AgentModule::Job VisitorActionBehaviour::Visit(
    engine::Handle<IActionSpot> spot, world::GameEntity& owner) const
{
    if (const auto queued = engine::HandleCast<QueuedActionSpot>(spot))
        return engine::MakeRef<WaitInQueueJob>(*queued, owner);
    // The object may have been moved or removed by the time that he arrives.
    const auto act = [spot, cell = spot->Cell(), claim = Occupy(spot), paths = _pathManager,
                         visitor = engine::Handle(&owner)] {
        if (spot && IsFiledAt(*paths, *spot, cell))
            spot->ExecuteAction(*visitor, EndingWith(claim));
    };
    return engine::MakeRef<MoveToJob>(spot->WorldPos() + kHalfCell, MoveSpeed::Walk, act, spot->OwnerPos());
}

}
