// One fixed step of 200 strolling visitors against one of 50, without drawing. The aim is a ratio of at
// most 5.

#include "FastestRun.h"
#include "park/agents/AnimationModule.h"
#include "park/paths/PathManager.h"
#include "park/visitors/VisitorFactory.h"
#include "world/SpatialModule.h"

#include <fmt/format.h>

namespace {

using engine::MakeRef;

constexpr int kSide = 8; // tiles
constexpr int kSteps = 1000;

// Each rect differs only in its first two arguments: i = 9 is column 1, row 1 and gives 4 and 24.
double MicrosecondsAStep(int visitors)
{
    core::MessageBus bus;
    park::PathManager paths(bus);
    for (int i = 0; i < kSide * kSide; ++i)
        paths.AddNavRect(MakeRef<park::NavRect>(4 * (i % kSide), 20 + 4 * (i / kSide), 4, 4, true));
    const auto config = MakeRef<animation::AutoAnimationConfig>();
    // Keeps the entities alive until the measurement ends, since the list handed to the group
    // holds bare pointers.
    std::vector<engine::Ref<world::GameEntity>> owned;
    world::Entities entities;
    for (int i = 0; i < visitors; ++i) {
        world::GameEntity& entity = *owned.emplace_back(MakeRef<world::GameEntity>());
        // The remainder spreads visitors evenly over the 64 rects: 50 visitors get one each, while
        // 200 put four on the first eight rects and three on the others.
        const glm::vec3 place = paths.GetNavRects()[static_cast<size_t>(i % (kSide * kSide))]->Center();
        entity.Spatial = MakeRef<world::SpatialModule>(entity);
        entity.Spatial->Init(place.x, place.z, world::CellSet(0, 0, 1, 1, 0, 1), 0);
        entity.AddModule(MakeRef<park::AnimationModule>(config));
        entity.AddModule(MakeRef<park::VisitorMotionModule>());
        entity.AddModule(MakeRef<park::AgentModule>(bus));
        park::AddVisitorBehaviours(entity, paths);
        entity.SetCurrentState(world::GameEntityState::Default);
        entities.push_back(&entity);
    }
    // Building the park stays outside the timed call, but making a new group is part of every
    // step. Each step moves the same entities on from where the last one left them.
    return FastestRun([&] {
        for (int step = 0; step < kSteps; ++step)
            park::AgentGroup(entities).Step();
    }) / kSteps;
}

}

int main()
{
    // Four times the visitors should cost about four times as much if the work grows linearly, and
    // sixteen times if every visitor looks at every other.
    const double few = MicrosecondsAStep(50), many = MicrosecondsAStep(200);
    fmt::print(
        "50 visitors: {:.1f} us a step, 200 visitors: {:.1f} us, ratio {:.2f}\n", few, many, many / few);
}
