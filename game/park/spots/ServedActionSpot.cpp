#include "engine/scene/Object.h"
#include "park/agents/AnimationModule.h"
#include "park/agents/BehaviourJobs.h"
#include "park/agents/SlaveAnimationJob.h"
#include "park/spots/QueuedActionSpot.h"
#include "park_view/entities/MeshRenderModule.h"
#include "world/GameEntity.h"

namespace park {
namespace {

// A line at which the object itself acts: it plays the master animation, which the visitor follows. His own
// animation comes after that, and leads him back to the default state.
class ServedActionSpot final : public OrderedQueuedActionSpot, public park_view::IEntityView {
public:
    void BindEntity(world::GameEntity& entity) override
    {
        _master = &entity.GetModule<AnimationModule>()->AAC();
    }

    static const engine::Table kTable;

private:
    void AddActionJobs(AgentModule& agent, std::function<void()> onDone) override
    {
        agent.AddBehaviourJob(
            engine::MakeRef<SlaveAnimationJob>(_masterAnimation, _master, nullptr, Begin::InTurn));
        agent.AddBehaviourJob(engine::MakeRef<SpecialAnimationJob>(
            Animation, animation::kDefaultState, std::move(onDone), Begin::InTurn));
    }

    std::string _masterAnimation;
    engine::Handle<animation::AutoAnimationController> _master;
};

const engine::Table ServedActionSpot::kTable = engine::Describe<ServedActionSpot, OrderedQueuedActionSpot>(
    "ServedActionSpot", {{"MasterAnimation", &ServedActionSpot::_masterAnimation}});

}
}
