// The cost of a world full of entities: it must grow with their number and no faster. Looking something up
// must not allocate.
#include "Allocations.h"
#include "core/MessageBus.h"
#include "world/EntityManager.h"
#include "world/EntityMessages.h"
#include "world/GameEntity.h"
#include "world/MinorModules.h"
#include "world/SpatialModule.h"

#include <benchmark/benchmark.h>

namespace world {
namespace {

// The order of the members matters: the manager is made from the bus, so the bus must be declared
// first. Destruction runs the other way and ends with the bus.
struct World {
    core::MessageBus Bus;
    std::unique_ptr<IEntityManager> Manager = MakeEntityManager(Bus);
    std::vector<engine::Ref<GameEntity>> Made;

    // Two by two cells each, in rows of a hundred.
    explicit World(int count)
    {
        // Entity 250 lands at x = 50 * 2 = 100 and y = 2 * 2 = 4. The spacing equals the size of
        // an entity, so neighbours touch but share no cell.
        for (int i = 0; i < count; ++i) {
            const auto entity = engine::MakeRef<GameEntity>();
            entity->SetRenderer(engine::MakeRef<SpriteRenderModule>());
            entity->Renderer()->Layer = LAYER_GAME_OBJECT;
            entity->Spatial = engine::MakeRef<SpatialModule>(*entity);
            entity->Spatial->Init(static_cast<float>(i % 100 * 2), static_cast<float>(i / 100 * 2),
                CellSet(0, 0, 2, 2, 0, 1), 0);
            entity->AddModule(engine::MakeRef<SpatialStatePublisherModule>(Bus));
            // Only collected here. Handing the entities to the manager is left to the benchmarks,
            // since that is what some of them time.
            Made.push_back(entity);
        }
    }
};

// Prints the time for a single entity: the library takes the count once per iteration, and the
// inverted rate is seconds per entity. With 1,000 entities in 2 ms it shows 2 us. If the cost
// grows evenly, the figures for 1,000 and 10,000 are about the same.
void PerEntity(benchmark::State& state)
{
    state.counters["each"] = benchmark::Counter(static_cast<double>(state.range(0)),
        benchmark::Counter::kIsIterationInvariantRate | benchmark::Counter::kInvert);
}

void Add(benchmark::State& state)
{
    // Adding needs a fresh world each time. It is made and destroyed while the timing is paused,
    // and the pointer allows the destruction to happen at that point.
    for (auto _ : state) {
        state.PauseTiming();
        auto world = std::make_unique<World>(static_cast<int>(state.range(0)));
        state.ResumeTiming();
        for (const auto& entity : world->Made)
            world->Manager->AddEntity(entity);
        state.PauseTiming();
        world.reset();
        state.ResumeTiming();
    }
    PerEntity(state);
}

void Move(benchmark::State& state)
{
    World world(static_cast<int>(state.range(0)));
    world.Manager->AddEntities(world.Made, LAYER_GAME_OBJECT);
    float step = 1;
    for (auto _ : state) {
        for (const auto& entity : world.Made)
            entity->Spatial->Move(step, 0, 0);
        // Turning the step around sends the entities back in the next iteration, so they do not
        // drift away however many iterations there are.
        step = -step;
    }
    PerEntity(state);
}

void Remove(benchmark::State& state)
{
    for (auto _ : state) {
        // Removal empties the world, so each iteration fills a new one while the timing is paused.
        state.PauseTiming();
        World world(static_cast<int>(state.range(0)));
        world.Manager->AddEntities(world.Made, LAYER_GAME_OBJECT);
        state.ResumeTiming();
        world.Manager->RemoveEntities(world.Manager->GetEntities());
    }
    PerEntity(state);
}

void LookUp(benchmark::State& state)
{
    World world(static_cast<int>(state.range(0)));
    world.Manager->AddEntities(world.Made, LAYER_GAME_OBJECT);
    // Entity 50 covers x = 100 and 101 in the first row, so this cell is occupied in the small
    // world and in the large one.
    const Cell cell = Cell::GetCell(101, 1, 0);
    const long before = allocations;
    for (auto _ : state) {
        benchmark::DoNotOptimize(world.Manager->GetEntitiesAt(cell).size());
        benchmark::DoNotOptimize(world.Manager->GetEntitiesOfRendererLayer(LAYER_GAME_OBJECT).size());
    }
    // A single allocation in any of the lookups turns the result into an error, so the rule cannot
    // be broken unnoticed.
    if (allocations != before)
        state.SkipWithError("a lookup allocated");
}

void CutIntoBoxes(benchmark::State& state)
{
    // A full square of 100 by 100 cells. With the argument 1, fifteen pieces are taken out along a
    // diagonal, at (0, 99), (7, 92) and so on to (98, 1), so that it no longer is one plain box.
    CellSet cells(0, 0, 100, 100, 0, 1);
    if (state.range(0)) {
        for (int i = 0; i < 100; i += 7)
            cells.Remove(i, 99 - i, 3, 5, 0, 1);
    }
    for (auto _ : state)
        benchmark::DoNotOptimize(cells.GetLargestRectangles());
}

BENCHMARK(Add)->Arg(1000)->Arg(10000)->Unit(benchmark::kMillisecond);
BENCHMARK(Move)->Arg(1000)->Arg(10000)->Unit(benchmark::kMillisecond);
BENCHMARK(Remove)->Arg(1000)->Arg(10000)->Unit(benchmark::kMillisecond);
BENCHMARK(LookUp)->Arg(1000)->Arg(10000);
BENCHMARK(CutIntoBoxes)->ArgName("holes")->Arg(0)->Arg(1)->Unit(benchmark::kMillisecond);

}
}

BENCHMARK_MAIN();
