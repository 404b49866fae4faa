// One fixed step of twelve agents without drawing, and the share of it that their animations take.

#include "park/agents/AnimationModule.h"
#include "world/GameEntity.h"

#include <benchmark/benchmark.h>

namespace {

using engine::MakeRef;

// Tells the figure of its motion in each step, as a run does.
class RunJob final : public park::IBehaviourJob {
public:
    // Keeps the motion module so that Update can use it in each step without a lookup. The entity
    // must have that module by the time this runs.
    void Start(world::GameEntity& entity, park::IAgentController&) override
    {
        _motion = entity.GetModule<park::VisitorMotionModule>();
    }
    void Update(world::GameEntity&, park::IAgentController&, float) override { _motion->Override(0, 1); }
    // Stays false, so the job never reports an end and its Update remains part of the measured
    // steps.
    bool IsDone(world::GameEntity&, park::IAgentController&) override { return false; }

private:
    engine::Handle<park::VisitorMotionModule> _motion;
};

void TwelveAgents(benchmark::State& state, const char* visualState)
{
    core::MessageBus bus;
    // The configuration knows only the state "cheer". The case "default" names a state without an
    // entry here, so the difference between the two timings is what the animation adds.
    const auto config = MakeRef<animation::AutoAnimationConfig>(animation::AutoAnimationConfig{
        .Actor = "footballer", .States = {{"cheer", {{.Name = "cheer", .Chance = 1, .StopFrame = 28}}}}});
    // Owns the entities, while the group gets plain pointers. When this vector grows it moves the
    // references and not the entities, so the pointers stay good.
    std::vector<engine::Ref<world::GameEntity>> owned;
    world::Entities entities;
    for (int i = 0; i < 12; ++i) {
        world::GameEntity& entity = *owned.emplace_back(MakeRef<world::GameEntity>());
        entity.AddModule(MakeRef<park::AnimationModule>(config));
        entity.AddModule(MakeRef<park::VisitorMotionModule>());
        entity.AddModule(MakeRef<park::AgentModule>(bus));
        entity.SetCurrentState(world::GameEntityState::Default);
        entity.GetModule<park::AgentModule>()->AddBehaviourJob(MakeRef<RunJob>());
        entity.GetModule<park::AnimationModule>()->SetVisualState(visualState);
        entities.push_back(&entity);
    }
    park::AgentGroup group(entities);
    for (auto _ : state)
        group.Step();
}
BENCHMARK_CAPTURE(TwelveAgents, running, "default");
BENCHMARK_CAPTURE(TwelveAgents, running_and_animated, "cheer");

}

BENCHMARK_MAIN();
