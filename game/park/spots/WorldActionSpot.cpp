#include "park/spots/WorldActionSpot.h"

#include "engine/scene/Collider.h"
#include "engine/scene/Object.h"
#include "park/agents/BehaviourJobs.h"
#include "park/walking/MoveToJob.h"
#include "world/CellExtensions.h"
#include "world/GameEntity.h"

namespace park {

const engine::Table WorldActionSpot::kTable =
    engine::Describe<WorldActionSpot, engine::Component>("WorldActionSpot",
        {
            {"Animation", &WorldActionSpot::Animation},
            {"State", &WorldActionSpot::State},
            {"Seconds", &WorldActionSpot::Seconds},
            {"ParentPosition", &WorldActionSpot::ParentPosition},
            {"Seat", &WorldActionSpot::Seat},
        });

glm::vec3 WorldActionSpot::WorldPos() const { return Transform().Position(); }

glm::vec3 WorldActionSpot::OwnerPos() const
{
    const auto* const collider = ParentPosition->GetBelow<engine::Collider>();
    const glm::vec3 middle = collider ? collider->Transform().PointToWorld(collider->Centre)
                                      : ParentPosition->Transform().Position();
    return {middle.x, 0, middle.z};
}

world::Cell WorldActionSpot::Cell() const { return world::FromWorldToCell(WorldPos()); }

bool WorldActionSpot::MayInteract(const world::GameEntity&) const { return GetObject().IsActive(); }

void WorldActionSpot::ExecuteAction(world::GameEntity& entity, std::function<void()> onDone)
{
    AgentModule& agent = *entity.GetModule<AgentModule>();
    if (Seat)
        agent.AddBehaviourJob(MoveToJob::Exact(Seat->Transform().Position(), OwnerPos()));
    AddActionJobs(agent, EndingWith(Host(entity), std::move(onDone)));
}

void WorldActionSpot::AddActionJobs(AgentModule& agent, std::function<void()> onDone)
{
    if (!State.empty())
        agent.AddBehaviourJob(engine::MakeRef<ChangeVisualStateJob>(State));
    if (!Animation.empty())
        agent.AddBehaviourJob(
            engine::MakeRef<SpecialAnimationJob>(Animation, std::move(onDone), Begin::InTurn));
    else if (Seconds > 0)
        agent.AddBehaviourJob(engine::MakeRef<WaitForSecondsJob>(Seconds, std::move(onDone)));
    else
        onDone();
}

Claim WorldActionSpot::Host(world::GameEntity& entity)
{
    _guest = entity.GetModule<AgentModule>();
    return MakeClaim([spot = engine::Handle(this), guest = _guest] {
        if (spot && spot->_guest == guest)
            spot->_guest = nullptr;
    });
}

void WorldActionSpot::CancelAllJobs()
{
    if (const engine::Handle<AgentModule> guest = std::exchange(_guest, nullptr)) {
        guest->CancelCurrentJob();
        guest->CancelPendingJobs();
    }
}

}
