// The allocations of a step with events and a following prop, and the time to make and dress a visitor
// against that of a footballer.

#include "Allocations.h"
#include "FastestRun.h"
#include "animation/AutoAnimationController.h"
#include "animation/actors/MeshCombiner.h"
#include "animation/events/AnimationEventProvider.h"
#include "club/Figure.h"
#include "engine/base/Clock.h"
#include "engine/scene/Prefab.h"
#include "engine/scene/Runtime.h"
#include "model/club/VOAvatar.h"
#include "park_view/entities/MeshRenderModule.h"
#include "world/GameEntity.h"

#include <cstdio>

namespace {

using namespace animation;

// Does nothing with an event except count it, so the listener adds almost nothing to the time of a
// step.
struct Counter final : engine::Living, IAnimationEventListener {
    int Events = 0;
    void OnAnimationEvent(const AnimationEventConfig&) override { ++Events; }
};

AutoAnimationController::Config ConfigOf(const AutoAnimationAnimConfig& animation)
{
    return engine::MakeRef<AutoAnimationConfig>(AutoAnimationConfig{"actor", "", {{"default", {animation}}}});
}

void MeasureSteps()
{
    // The Id of 1 is what ties the rest together: the prop names it as its MasterAnimation, and
    // both events below list it.
    AutoAnimationController carrier(
        ConfigOf({.Name = "drink", .Chance = 1, .StopFrame = 70, .Id = 1}), Idles::Always);
    AutoAnimationController prop(ConfigOf({.Name = "tilt", .StopFrame = 70, .MasterAnimation = 1}));
    AnimationEventProvider events(
        carrier.Player(), {{"sip", 20, "sfx", {1}}, {"away", 60, "detachment", {1}}});
    Counter counter;
    events.AnimationEvent.Add(&counter);
    prop.StartListenForMasterAnimations(carrier);
    // The carrier steps before the prop that follows it, in the same order each time.
    const auto steps = [&] {
        for (int step = 0; step < 10'000; ++step) {
            carrier.Player().Step(nullptr);
            prop.Player().Step(nullptr);
        }
    };
    // One untimed round comes before the count of allocations is read, so whatever is allocated
    // only at the start does not show up in the result.
    steps();
    const long before = allocations;
    const double microseconds = FastestRun(steps);
    // A run has 10,000 steps, so microseconds * 1000 / 10,000 gives nanoseconds per step, which is
    // a division by 10: 2,500 us make 250 ns.
    std::printf("a step with events and a following prop: %.0f ns; %ld allocations for %d events\n",
        microseconds / 10, allocations - before, counter.Events);
}

void MeasureDressing()
{
    engine::ManualClock clock;
    engine::Runtime runtime(clock);
    world::GameEntity entity;
    // Both prefabs are loaded before the clock starts, so the timings hold the making of copies
    // but not the loading.
    const auto man = engine::Prefab::Load("Prefabs/Visitors/VisitorMan");
    const auto plain = engine::Prefab::Load("Prefabs/Entities/Advisor");
    const club::VOAvatar avatar;
    // Each run adds another visitor below the root and leaves it there. The entity is bound before
    // the components are set, and all the visitors share that one entity.
    const double visitor = FastestRun([&] {
        auto& combiner = *engine::Instantiate(*man, runtime.Root()).GetBelow<MeshCombiner>();
        combiner.GetObject().Get<park_view::IEntityView>()->BindEntity(entity);
        combiner.SetComponentsSet(true);
    });
    const double footballer = FastestRun(
        [&] { club::Dress(engine::Instantiate(*plain, runtime.Root()), avatar, avatar, club::Seen::Far); });
    // A ratio above 1 means that the visitor is the dearer one: 60 us against 40 us prints 1.50.
    std::printf("to make and dress a visitor: %.0f us, a footballer: %.0f us, ratio %.2f\n", visitor,
        footballer, visitor / footballer);
}

}

int main()
{
    MeasureSteps();
    MeasureDressing();
}
