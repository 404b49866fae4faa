/*
 * Times one step of a runtime that moves looping tweens, animated skeletons or both. The skeletons
 * consist of objects named by number, and the clips address them by the same names, so both
 * helpers must agree on them. The whole scene is built before the timed loop. Each iteration then
 * advances a manual clock by a thirtieth of a second and steps the runtime, so the movement per
 * step does not depend on the machine's speed.
 */
#include "engine/movement/Animator.h"
#include "engine/movement/Tween.h"
#include "engine/scene/Runtime.h"

#include <benchmark/benchmark.h>

#include <cmath>

namespace engine {
namespace {

constexpr int kBones = 30;

// Three limbs of ten bones each.
void AddSkeleton(Object& parent)
{
    Object* bone = &parent;
    for (int i = 0; i < kBones; ++i) {
        // Bones 0, 10 and 20 hang from the parent and start a limb; Bone11 hangs from Bone10.
        bone = &(i % 10 == 0 ? parent : *bone).AddChild("Bone" + std::to_string(i));
        bone->Transform().SetLocalPosition({0, 0.1f, 0});
    }
}

// A key for each bone and frame, as models bring them.
Ref<Clip> MakeRun(float swing)
{
    const Ref<Clip> clip = MakeRef<Clip>();
    clip->Length = 1;
    clip->Loops = true;
    for (int i = 0; i < kBones; ++i) {
        Clip::Track track{PropertyName::Parse("@Bone" + std::to_string(i) + ":rotation")};
        // Both ends are included: 31 keys cover times 0 to 1, the clip's whole length.
        for (int frame = 0; frame <= 30; ++frame) {
            const float angle = swing * std::sin(static_cast<float>(frame + i) * 0.2f);
            track.Times.push_back(static_cast<float>(frame) / 30);
            // This is a unit quaternion about x that turns by twice the angle, so a swing of 0.5
            // reaches one radian either way.
            track.Values.emplace_back(std::sin(angle), 0, 0, std::cos(angle));
        }
        clip->Tracks.push_back(std::move(track));
    }
    return clip;
}

// One whole frame of a program in which so much moves.
void Frame(benchmark::State& state)
{
    ManualClock clock;
    Runtime runtime(clock);
    for (int i = 0; i < state.range(0); ++i) {
        Object& object = runtime.Root().AddChild("Moved");
        Tween::Move(object, {1, 2, 3}, 1, Space::Local).With(Ease::CubicInOut).Looping();
    }
    const Ref<Clip> slow = MakeRun(0.2f), fast = MakeRun(0.5f);
    for (int i = 0; i < state.range(1); ++i) {
        Object& boy = runtime.Root().AddChild("Boy");
        AddSkeleton(boy);
        Animator& animator = boy.AddComponent<Animator>();
        animator.SetMachine(StateMachine::Parse("float speed\nRunning = placeholder"));
        // The machine comes first, since it brings the state whose clip is replaced. Skeletons
        // share the two clips in turn.
        animator.ReplaceClip("Running", i % 2 ? slow : fast);
    }
    for (auto _ : state) {
        clock.Advance(1.0 / 30);
        runtime.Step();
    }
}

BENCHMARK(Frame)
    ->ArgNames({"tweens", "skeletons"})
    ->Args({2000, 0})
    ->Args({0, 50})
    ->Args({2000, 50})
    ->Unit(benchmark::kMillisecond);

}
}

BENCHMARK_MAIN();
