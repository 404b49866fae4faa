/*
 * Holds an entity manager to what its entities say of themselves while they are added, moved,
 * turned, reshaped and removed. Draw turns a small world into text that can be compared by eye,
 * and a long random run is checked through Ids against indices built afresh from the entities. The
 * remaining tests fix when bus messages are sent, how an entity may remove itself from inside a
 * move, and which entities are disposed together with the manager.
 */
#include "world/EntityManager.h"

#include "support/Entities.h"
#include "support/Program.h"

#include <gtest/gtest.h>

#include <random>
#include <set>

namespace world {
namespace {

const TestType kGoal("test goal");
const TestType kPlayer("test player");

// One letter for each entity, row by row; whatever stands on the ground hides it.
std::string Draw(const IEntityManager& world, int width, int height)
{
    std::string map;
    for (int y = 0; y < height; ++y, map += '\n') {
        for (int x = 0; x < width; ++x) {
            const Cell cell = Cell::GetCell(x, y, 0);
            const Entities standing = world.GetNonGroundEntitiesAt(cell, Agents::Include);
            const Entities& all = world.GetEntitiesAt(cell);
            // The first standing entity gives the letter, ground alone a comma and nothing at all
            // a dot. Sprite names must be one character long here, or the columns shift.
            map += !standing.empty() ? standing[0]->Renderer()->SpriteName : all.empty() ? "." : ",";
        }
    }
    return map;
}

std::set<uint64_t> Ids(const Entities& entities)
{
    std::set<uint64_t> ids;
    for (const auto& entity : entities)
        ids.insert(entity->GetInstanceId());
    // The set swallows duplicates, so only the difference in size reveals an entity filed twice
    // under one key.
    EXPECT_EQ(ids.size(), entities.size()) << "listed twice";
    return ids;
}

// Removes its own entity when that moves, and goes on working.
class LeavesWhenMoved final : public IGameEntityModule, public ISpatialStateListener {
public:
    explicit LeavesWhenMoved(std::string& log)
        : _log(log)
    {
    }
    ~LeavesWhenMoved() override { _log += "gone"; }
    void OnSpatialMoved(Cell, Cell, const CellSet& oldCells) override
    {
        // The removal happens inside the notification and the next line still uses a member, so
        // the module must outlive this call.
        Owner()->EntityManager().RemoveEntity(Owner());
        _log += "left " + std::to_string(oldCells.Count()) + " ";
    }
    void OnSpatialRotated(const CellSet&, float) override { }
    void OnDeformed(const CellSet&) override { }

private:
    std::string& _log;
};

}

TEST(EntityManager, KeepsASmallMap)
{
    core::MessageBus bus;
    const auto world = MakeEntityManager(bus);
    const auto goal =
        MakeEntity(bus, LAYER_GAME_OBJECT, Cell::GetCell(1, 0, 0), CellSet(0, 0, 3, 1, 0, 1), kGoal);
    const auto player =
        MakeEntity(bus, LAYER_AGENT, Cell::GetCell(0, 2, 0), CellSet(0, 0, 1, 1, 0, 1), kPlayer);
    goal->Renderer()->SpriteName = "G";
    player->Renderer()->SpriteName = "p";
    world->AddEntity(MakeEntity(bus, LAYER_GROUND, Cell::Empty, CellSet(0, 0, 4, 4, 0, 1)));
    world->AddEntity(goal);
    world->AddEntity(player);
    EXPECT_EQ(Draw(*world, 6, 4),
        ",GGG..\n"
        ",,,,..\n"
        "p,,,..\n"
        ",,,,..\n");

    player->Spatial->MoveTo(Cell::GetCell(5, 3, 0));
    // A quarter turn takes the cell right of the anchor to the one below it: (1,0) to (3,0)
    // becomes (1,0) to (1,2).
    goal->Spatial->SetRotation(90);
    EXPECT_EQ(Draw(*world, 6, 4),
        ",G,,..\n"
        ",G,,..\n"
        ",G,,..\n"
        ",,,,.p\n");

    // From column 1 a move by 3.5 ends within column 4, and the column left behind must show the
    // ground again.
    goal->Spatial->Move(3.5f, 0, 0);
    EXPECT_EQ(Draw(*world, 6, 4),
        ",,,,G.\n"
        ",,,,G.\n"
        ",,,,G.\n"
        ",,,,.p\n");
    EXPECT_EQ(world->GetEntitiesOfType(kGoal), Entities{goal.Get()});
    EXPECT_EQ(world->GetGameEntityType(player.Get()), kPlayer);
    EXPECT_TRUE(world->GetGroundEntity(Cell::Empty));
    EXPECT_FALSE(world->GetGroundEntity(Cell::GetCell(1, 0, 0))); // its tile is anchored elsewhere
    // The player stands here, but it is on the agent layer, which this query leaves out.
    EXPECT_TRUE(world->GetNonGroundEntitiesAt(Cell::GetCell(5, 3, 0), Agents::Ignore).empty());

    world->RemoveEntity(goal.Get());
    EXPECT_TRUE(goal->Disposed());
    EXPECT_EQ(Draw(*world, 6, 1), ",,,,..\n");
}

TEST(EntityManager, IndicesEqualAFreshScanAfterAnything)
{
    core::MessageBus bus;
    const auto world = MakeSilentEntityManager(bus);
    std::vector<engine::Ref<GameEntity>> present;
    // The fixed seed repeats the same steps in each run of one build, so a failure can be followed
    // again.
    std::mt19937 random(7);
    const auto roll = [&](int sides) { return static_cast<int>(random() % static_cast<unsigned>(sides)); };
    const std::string layers[] = {LAYER_GAME_OBJECT, LAYER_GROUND, LAYER_AGENT};

    for (int step = 0; step < 3000; ++step) {
        const int action = roll(6);
        if (action == 0 || present.empty()) {
            present.push_back(MakeEntity(bus, layers[roll(3)], Cell::GetCell(roll(8), roll(8), 0),
                CellSet(0, 0, 1 + roll(3), 1 + roll(3), 0, 1 + roll(2)), roll(2) ? kGoal : kPlayer));
            world->AddEntity(present.back());
            continue;
        }
        const size_t chosen = static_cast<size_t>(roll(static_cast<int>(present.size())));
        const engine::Ref<GameEntity> entity = present[chosen];
        if (action == 1)
            entity->Spatial->MoveTo(static_cast<float>(roll(8)), static_cast<float>(roll(8)) + 0.5f, 0);
        if (action == 2)
            entity->Spatial->SetRotation(float(90 * roll(5)));
        if (action == 3)
            entity->Spatial->Reset(static_cast<float>(roll(8)), static_cast<float>(roll(8)),
                CellSet(0, 0, 1 + roll(4), 1, 0, 1), 0);
        // Neither the silent move nor the new layer is reported to the manager. Adding the entity
        // again must file it under its present cells and layer, without listing it twice or
        // changing its place in the order.
        if (action == 4) {
            entity->Spatial->SilentMoveTo(static_cast<float>(roll(8)), 0, 0);
            entity->Renderer()->Layer = layers[roll(3)];
            world->AddEntity(entity); // again
        }
        if (action == 5) {
            // The entity may still be filed under another layer, so a removal that went by the
            // present one would leave a stale entry behind.
            entity->Renderer()->Layer = layers[roll(3)]; // behind the manager's back
            world->RemoveEntity(entity.Get());
            present.erase(present.begin() + std::ptrdiff_t(chosen));
        }
    }

    ASSERT_GT(present.size(), 3u);
    std::map<std::string, std::set<uint64_t>> layersNow, typesNow;
    // The order compares x and y but not the third coordinate, so an entity two levels high counts
    // once for each column.
    std::map<Cell, std::set<uint64_t>, bool (*)(Cell, Cell)> cellsNow(
        [](Cell a, Cell b) { return std::pair(a.X(), a.Y()) < std::pair(b.X(), b.Y()); });
    Entities all;
    for (const auto& entity : present) {
        const uint64_t id = entity->GetInstanceId();
        all.push_back(entity.Get());
        layersNow[entity->Renderer()->Layer].insert(id);
        typesNow[entity->GetModule<TypeModule>()->TemplateName()].insert(id);
        for (const Cell cell : entity->Spatial->OccupiedCells())
            cellsNow[cell].insert(id);
    }
    EXPECT_EQ(world->GetEntities(), all);
    // The map yields an empty set for a layer that nobody is on, and the manager must then return
    // an empty list.
    for (const std::string& layer : layers)
        EXPECT_EQ(Ids(world->GetEntitiesOfRendererLayer(layer)), layersNow[layer]) << layer;
    for (const GameEntityType type : {GameEntityType(kGoal), GameEntityType(kPlayer)})
        EXPECT_EQ(Ids(world->GetEntitiesOfType(type)), typesNow[type.TypeString()]);
    // Positions are rolled between 0 and 7 and shapes are at most 4 cells long, so this range
    // reaches past them and also finds entries left in abandoned cells.
    for (int x = -12; x < 24; ++x) {
        for (int y = -12; y < 24; ++y)
            EXPECT_EQ(Ids(world->GetEntitiesAt(Cell::GetCell(x, y, 0))), cellsNow[Cell::GetCell(x, y, 0)]);
    }
}

TEST(EntityManager, AnnouncesEntitiesWhileTheyAreWhole)
{
    core::MessageBus bus;
    const auto world = MakeEntityManager(bus);
    std::string log;
    const auto added = bus.Subscribe<EntitiesAddedMessage>([&](const auto& message) {
        log += "+" + std::to_string(message.Entities.size()) + message.Layer;
        // The entities are already listed when the message arrives.
        EXPECT_EQ(world->GetEntities(), message.Entities);
    });
    const auto removed = bus.Subscribe<EntitiesRemovedMessage>([&](const auto& message) {
        log += "-" + std::to_string(message.Entities.size());
        // Here the message comes before the removal, so each entity can still be found in its
        // cell.
        for (const auto& entity : message.Entities)
            EXPECT_EQ(world->GetEntitiesAt(entity->Spatial->Cell()).size(), 1u);
    });
    // The layer given here goes into the message, while the entities stay filed under their own,
    // as the query below shows.
    world->AddEntities(
        {MakeEntity(bus, LAYER_AGENT, Cell::Empty), MakeEntity(bus, LAYER_AGENT, Cell::GetCell(1, 0, 0))},
        LAYER_GAME_OBJECT);
    world->RemoveEntities(world->GetEntitiesOfRendererLayer(LAYER_AGENT)); // the live list itself
    EXPECT_EQ(log, "+2GameObject-2");
    EXPECT_TRUE(world->GetEntities().empty());
}

TEST(EntityManager, EntityMayRemoveItselfWhileItMoves)
{
    test::Program program;
    std::string log;
    core::MessageBus bus;
    const auto world = MakeEntityManager(bus);
    engine::Handle<GameEntity> entity;
    {
        const auto made = MakeEntity(bus, LAYER_AGENT, Cell::Empty);
        made->AddModule(engine::MakeRef<LeavesWhenMoved>(log));
        world->AddEntity(made);
        entity = made.Get();
    }
    entity->Spatial->MoveTo(Cell::GetCell(1, 0, 0));
    EXPECT_FALSE(entity);
    EXPECT_TRUE(world->GetEntities().empty());
    // The interrupted move must not go on to file the removed entity under its new cell.
    EXPECT_TRUE(world->GetEntitiesAt(Cell::GetCell(1, 0, 0)).empty());
    EXPECT_EQ(log, "left 1 ");
    // The module is destroyed when a frame runs, not during the move, which is why its callback
    // could finish.
    program.Frames(1);
    EXPECT_EQ(log, "left 1 gone");
}

TEST(EntityManager, DisposesItsEntitiesButNotTheStaticOnes)
{
    core::MessageBus bus;
    const auto world = MakeEntityManager(bus);
    const auto entity = MakeEntity(bus, LAYER_AGENT, Cell::Empty);
    const auto fixed = MakeEntity(bus, LAYER_AGENT, Cell::Empty);
    world->AddEntity(entity);
    world->AddStaticEntity(fixed);
    world->Dispose();
    world->Dispose();
    EXPECT_TRUE(entity->Disposed());
    EXPECT_FALSE(fixed->Disposed());
    EXPECT_TRUE(entity->EntityManager().GetEntities().empty()); // the one that does nothing
}

}
