// The cost of laying one tile against that of rebuilding all nine chunks. It must not grow with the number of
// tiles on other chunks, and a frame in which nothing has changed must not allocate.
#include "Allocations.h"
#include "FastestRun.h"
#include "core/ParkMessage.h"
#include "engine/scene/Object.h"
#include "engine/scene/Runtime.h"
#include "park_view/ground/GroundRenderComponent.h"
#include "resources/TextureRepository.h"
#include "world/GameEntity.h"
#include "world/MinorModules.h"
#include "world/SpatialModule.h"

#include <fmt/format.h>

namespace {

// Both positions are in cells. The size of four by four cells matches the stride of 4 in Measure,
// so neighbouring squares touch without overlapping.
engine::Ref<world::GameEntity> MakeTile(int x, int y)
{
    const auto ground = engine::MakeRef<world::GroundModule>();
    ground->MaterialName = "grounds.paving";
    ground->TransitionMaterialName = "transitions.paving";

    const auto tile = engine::MakeRef<world::GameEntity>();
    tile->SetRenderer(engine::MakeRef<world::SpriteRenderModule>());
    tile->Renderer()->Layer = world::LAYER_GROUND;
    tile->Spatial = engine::MakeRef<world::SpatialModule>(*tile);
    tile->Spatial->Init(static_cast<float>(x), static_cast<float>(y), world::CellSet(0, 0, 4, 4, 0, 1), 0);
    tile->AddModule(ground);
    return tile;
}

// The tile is laid in the middle chunk. In the others, every so manyth square has one.
void Measure(int spacing)
{
    core::ServiceManager services;
    // The services live only as long as one call, so each spacing installs its own set and starts
    // with fresh textures, entities and chunks.
    core::ServiceLocator::SetInstance(services);
    services.RegisterSingleton(core::MakeMessageBus);
    services.RegisterSingleton(resources::MakeTextureRepository);
    const auto bus = services.GetService<core::IMessageBus>();
    for (const char* const name : {"grounds.paving", "transitions.paving"})
        services.GetService<resources::TextureRepository>()->Add(
            name, {engine::MakeRef<engine::Texture>(1, 1)});

    engine::Runtime runtime;
    auto& ground = runtime.Root().AddChild("Ground").AddComponent<park_view::GroundRenderComponent>();
    bus->Publish(core::ParkMessage{&services});
    const std::unique_ptr<world::IEntityManager> entities = world::MakeEntityManager(bus);
    // This tile stays for the whole measurement, so the middle chunk is not empty when the
    // measured tile comes to lie beside it at (28, 28).
    entities->AddEntity(MakeTile(24, 28));
    // The grid has 13 squares a side: square 15 becomes x = 4 + 2 * 4 = 12 and y = 4 + 1 * 4 = 8.
    for (int square = 0; square < 13 * 13; square += spacing) {
        const int x = 4 + square % 13 * 4, y = 4 + square / 13 * 4;
        // Integer division by 20 gives the chunk, so 20 to 36 fall in the middle one. With spacing
        // 1 this leaves out 25 of the 169 squares.
        if (x / 20 != 1 || y / 20 != 1)
            entities->AddEntity(MakeTile(x, y));
    }

    const double all = FastestRun([&] {
        ground.SetAllGroundsDirty();
        ground.ConditionallyRebuildGrounds();
    });
    // The tile is taken away again so that each run meets the same entities. What the removal
    // leaves to rebuild falls to the next run, or to the call after the measurement.
    const double one = FastestRun([&] {
        const engine::Ref<world::GameEntity> tile = MakeTile(28, 28);
        entities->AddEntity(tile);
        ground.ConditionallyRebuildGrounds();
        entities->RemoveEntity(tile.Get());
    });
    ground.ConditionallyRebuildGrounds();
    // The call before has used up all pending changes, so this one finds nothing to do.
    const long before = allocations;
    ground.ConditionallyRebuildGrounds();
    const long idle = allocations - before;
    fmt::print("{:3} tiles: one tile {:.0f} us, nine chunks {:.0f} us, ratio {:.2f}; {} allocations without "
               "a change\n",
        entities->GetEntities().size(), one, all, one / all, idle);
}

}

int main()
{
    // With the tile at (24, 28), these spacings lay 21, 73 and 145 tiles.
    for (const int spacing : {7, 2, 1})
        Measure(spacing);
}
