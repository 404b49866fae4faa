#include "park/spots/AnimationActionSpot.h"

#include "park/agents/BehaviourJobs.h"
#include "world/GameEntity.h"

namespace park {

void AnimationActionSpot::ExecuteAction(world::GameEntity& entity, std::function<void()> onDone)
{
    entity.GetModule<AgentModule>()->AddBehaviourJob(
        engine::MakeRef<SpecialAnimationJob>(_animation, std::move(onDone), Begin::InTurn));
}

engine::Ref<AbstractActionSpot> AnimationSpotProviderModule::CreateActionSpot(world::Cell cell) const
{
    const world::Rectangle2D& area = Owner()->Spatial->OccupiedCells().Bounds();
    const glm::vec3 middle(area.X + area.Width * 0.5, 0, area.Y + area.Height * 0.5);
    return engine::MakeRef<AnimationActionSpot>(cell, middle, _animation);
}

}
