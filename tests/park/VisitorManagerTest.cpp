/*
 * Runs whole visitors in a local game: they are spawned on tiles, strolled about and drawn. The
 * fixture lays tiles through the instance's path manager and spawns through the visitor manager,
 * while the tests advance frames and compare the walkers with their models. The last test sets two
 * runs with one seed against each other, using a job that notes where all visitors stand.
 */
#include "park/visitors/VisitorManager.h"

#include "core/Collections.h"
#include "park/InstanceManager.h"
#include "park/agents/AgentModule.h"
#include "park/entities/FactoryManager.h"
#include "park/visitors/VisitorFactory.h"
#include "park/walking/MoveToJob.h"
#include "park_view/entities/MeshRenderModule.h"
#include "support/Game.h"
#include "world/GameEntity.h"

#include <set>

namespace park {
namespace {

struct VisitorManagers : testing::Test {
    void Lay(int columns, int rows)
    {
        // Tiles are laid row by row from cell (20, 20). With three columns, i = 4 is column 1 of
        // row 1 and lands at (24, 24).
        for (int i = 0; i < columns * rows; ++i)
            paths.AddNavRect(
                engine::MakeRef<NavRect>(20 + i % columns * 4, 20 + i / columns * 4, 4, 4, true));
    }

    // Has to stay the first member: the three below are fetched from it while the fixture is being
    // built.
    test::LocalGame game;
    core::Service<IVisitorManager> manager = game.Get<IVisitorManager>();
    Instance& instance = game.Get<IInstanceManager>()->Current();
    PathManager& paths = *instance.PathManager;
};

TEST_F(VisitorManagers, SpawnOnEveryTileButNotWithoutOneNorWithoutLimit)
{
    manager->DebugSpawnVisitor(3);
    EXPECT_TRUE(manager->Visitors().empty());
    Lay(2, 1);
    // Far more than the limit is asked for, so the count must stop at 500. Two tiles with four
    // inner cells each then give the 8 different cells expected below.
    manager->DebugSpawnVisitor(1'000'000);
    EXPECT_EQ(manager->Visitors().size(), 500U);
    std::set<std::string> kinds, cells;
    for (const auto& visitor : manager->Visitors()) {
        kinds.insert(visitor->Renderer()->SpriteName);
        cells.insert(visitor->Spatial->Cell().ToString());
    }
    EXPECT_EQ(kinds.size(), 4U);
    EXPECT_EQ(cells.size(), 8U); // the inner four of each tile
    instance.EntityManager->RemoveEntities(manager->Visitors());
}

TEST_F(VisitorManagers, TheModelFollowsItsVisitorAndIsHiddenWithHim)
{
    Lay(3, 1);
    manager->DebugSpawnVisitor(1);
    const auto visitor = manager->Visitors().at(0);
    const auto walker = visitor->GetModule<WalkerModule>();
    game.Frames(200);
    const engine::Handle<engine::Object> model = park_view::ModelOf(*visitor);
    EXPECT_LT(walker->DistanceTo(model->Transform().Position()), 0.3f);
    // With no tile left the visitor has nowhere to be, and 50 frames of 0.1 s give him five
    // seconds to vanish.
    paths.RemoveNavRects(paths.GetNavRects());
    game.Frames(50, 0.1);
    EXPECT_FALSE(model->IsActive());
    paths.AddNavRect(engine::MakeRef<NavRect>(40, 40, 4, 4, true));
    game.Frames(3);
    EXPECT_TRUE(model->IsActive());
    // While walking, the model may lag by up to 0.3. After the return the bound is 0.01, because
    // the model has to appear at the new tile at once and not glide there from the old place.
    EXPECT_LT(walker->DistanceTo(model->Transform().Position()), 0.01f);
}

TEST_F(VisitorManagers, TheFeetOfEveryKindStayWhereTheyArePutDown)
{
    const auto factory = game.Get<IFactoryManager>()->GetFactory<VisitorFactory>();
    for (const char* const kind : {"visitor_man", "visitor_woman", "visitor_boy", "visitor_girl"}) {
        const auto visitor = factory->CreateEntity(kind, {});
        instance.EntityManager->AddEntity(visitor);
        visitor->GetModule<AgentModule>()->AddBehaviourJob(
            engine::MakeRef<MoveToJob>(glm::vec3(0, 0, 99), MoveSpeed::Walk));
        // Lets the visitor get into his stride before the measuring starts. His goal lies far off
        // along z, so the foot's z alone gives its speed.
        game.Frames(75);
        const engine::Transform& foot =
            engine::Handle(park_view::ModelOf(*visitor)->FindChild("Figure/visitor/hips/leg_L/shin_L/foot_L"))
                ->Transform();
        std::vector<float> speeds;
        for (int i = 0; i < 150; ++i) {
            const float before = foot.Position().z;
            game.Frames(1);
            speeds.push_back((foot.Position().z - before) / 0.02f);
        }
        // A foot is on the ground for the slowest third of its time.
        std::ranges::sort(speeds);
        // The speeds are sorted, so index 150 / 6 = 25 is the middle of the slowest 50. A gait
        // that does not match the walking speed would make the planted foot slide and move this
        // value away from zero.
        EXPECT_NEAR(speeds[speeds.size() / 6], 0, 0.25) << kind;
        instance.EntityManager->RemoveEntity(visitor.Get());
    }
}

// Notes where the visitors stand after so many fixed steps.
struct Snapshot final : IBehaviourJob {
    void Update(world::GameEntity&, IAgentController&, float) override
    {
        // Counts down to zero and notes the places on that one step. IsDone is true from then on,
        // so the job ends with a single set of places.
        if (--StepsLeft > 0)
            return;
        for (const auto& visitor : Visitors)
            Places.push_back(visitor->GetModule<WalkerModule>()->Position());
    }
    bool IsDone(world::GameEntity&, IAgentController&) override { return StepsLeft <= 0; }

    int StepsLeft = 3000;
    world::Entities Visitors;
    std::vector<glm::vec3> Places;
};

TEST_F(VisitorManagers, TheSameSeedGivesTheSamePlacesAtAnyFrameRate)
{
    Lay(3, 3);
    const auto placesAt = [&](double framesPerSecond) {
        // The seed is set before spawning, so that the choice of visitors and places repeats as
        // well as their later steps.
        core::CosmeticRandom().seed(7);
        manager->DebugSpawnVisitor(4);
        const auto snapshot = engine::MakeRef<Snapshot>();
        snapshot->Visitors = manager->Visitors();
        // The snapshot counts the updates of a job and not frames. At 20 and at 144 frames a
        // second it therefore looks after the same number of steps, which is what allows the exact
        // comparison of floats below.
        snapshot->Visitors[0]->GetModule<AgentModule>()->AddBehaviourJob(snapshot);
        while (snapshot->Places.empty())
            game.Frames(1, 1 / framesPerSecond);
        // Clears the grounds, or the second run would start among the visitors of the first.
        instance.EntityManager->RemoveEntities(snapshot->Visitors);
        return snapshot->Places;
    };
    const std::vector<glm::vec3> slow = placesAt(20);
    EXPECT_EQ(placesAt(144), slow);
}

}
}
