/*
 * Drives walkers step by step through their jobs and behaviours. A test queues jobs on the agent,
 * or leaves a visitor to his own behaviours, then steps and looks at position, facing, figure and
 * the number of arrivals. Tiles are laid and removed on the way to see how path jobs and strolling
 * visitors cope. The same agent and walker serve a whole test, so arrivals add up over its rounds.
 */
#include "park/agents/BehaviourJobs.h"
#include "park/walking/PathJobs.h"
#include "park/walking/StrollBehaviour.h"
#include "support/Strollers.h"

#include <gtest/gtest.h>

#include <set>

namespace park {
namespace {

using engine::MakeRef;

struct Walking : testing::Test, test::Strollers {
    // Steps until the walker has no job, and returns how many steps that took.
    int Finish(bool mustStayOnPaths = false)
    {
        // The cap makes a job that never ends return 5000 instead of hanging the test.
        int steps = 0;
        for (; !agent.IsIdle() && steps < 5000; ++steps) {
            Step();
            // Stops at the first step off the paths, so that one departure is reported once and
            // with its cell.
            if (mustStayOnPaths && !walker.Rect()) {
                ADD_FAILURE() << "on the lawn at " << entity.Spatial->Cell().ToString();
                break;
            }
        }
        return steps;
    }

    // The order of these members matters: the agent and the walker are looked up on the entity
    // made here.
    world::GameEntity& entity = AddWalker(22, 22);
    AgentModule& agent = AgentOf(entity);
    WalkerModule& walker = WalkerOf(entity);
    int arrivals = 0;
    std::function<void()> arrive = [this] { ++arrivals; };
};

TEST_F(Walking, AMoveKeepsItsSpeedTurnsGraduallyAndFacesItsLookTarget)
{
    for (const auto& [speed, cells] : {std::pair(MoveSpeed::Walk, 1.5f), {MoveSpeed::Run, 3.5f}}) {
        const glm::vec3 from = walker.Position(), to = from + glm::vec3(10, 0, 0);
        // The look target lies 100 units towards negative z from the goal, so he walks along x but
        // must end facing negative z. This also makes the second round start turned away from its
        // direction.
        agent.AddBehaviourJob(MakeRef<MoveToJob>(to, speed, arrive, to + glm::vec3(0, 0, -100)));
        Step(2);
        // After two steps he must still be turning; a jump to the new direction would give 1 here.
        EXPECT_LT(walker.Forward().x, 0.5f);
        Step(49);
        // 51 steps in all must cover 1.5 units at a walk and 3.5 at a run. The distance counts
        // from where this round began, as the previous one may have stopped up to 0.4 short of its
        // goal.
        EXPECT_NEAR(walker.DistanceTo(from), cells, 0.01);
        EXPECT_GT(walker.Forward().x, 0.99f);
        EXPECT_GT(entity.GetModule<VisitorMotionModule>()->Velocity(), 0);
        Finish();
        EXPECT_LE(walker.DistanceTo(to), 0.4f);
        EXPECT_LT(walker.Forward().z, -0.99f);
        EXPECT_EQ(entity.GetModule<VisitorMotionModule>()->Velocity(), 0);
    }
    EXPECT_EQ(arrivals, 2);
}

TEST_F(Walking, HeStandsUpFirstAlsoWhenHeWasOnlyJustSittingDown)
{
    FigureOf(entity).SetVisualState("sitting", nullptr, Transition::Play);
    // Three steps leave him in the middle of sitting down. He must still get up completely before
    // he moves, hence the unchanged x after 70 more steps.
    Step(3);
    agent.AddBehaviourJob(MakeRef<MoveToJob>(glm::vec3(30, 0, 22), MoveSpeed::Walk, arrive));
    Step(70);
    EXPECT_EQ(walker.Position().x, 22);
    Finish();
    EXPECT_EQ(FigureOf(entity).CurrentStateName(), "default");
    EXPECT_EQ(arrivals, 1);
}

TEST_F(Walking, APausedMoveWaitsAndACancelledOneCallsNobody)
{
    agent.AddBehaviourJob(MakeRef<MoveToAndPlayAnimationJob>(walker.Position(), MoveSpeed::Walk, "wave"));
    Step();
    // The pause falls into a job whose goal is the place where he already stands. The animation
    // must start once in all, neither being lost in the pause nor started again after it.
    agent.WaitForInteraction(true);
    Step(200);
    agent.WaitForInteraction(false);
    Step(300);
    EXPECT_EQ(FigureOf(entity).Player().StartCount(), 1U);

    agent.AddBehaviourJob(MakeRef<MoveToJob>(glm::vec3(30, 0, 22), MoveSpeed::Walk, arrive));
    Step(10);
    agent.WaitForInteraction(true);
    const glm::vec3 place = walker.Position();
    Step(10);
    // The cancel comes while the job is paused and takes effect in a single step, without another
    // move and without the arrival call.
    agent.CancelCurrentJob();
    EXPECT_EQ(Finish(), 1);
    EXPECT_EQ(walker.Position(), place);
    EXPECT_EQ(arrivals, 0);
}

TEST_F(Walking, EachPathJobTakesTheOtherWayRoundWhenATileAheadGoesAndSurvivesPauses)
{
    const glm::vec3 goal(38, 0, 26);
    for (int kind = 0; kind < 3; ++kind) {
        SCOPED_TRACE(kind);
        // Each round lays a new ring, since the previous one lost a tile. The path and its centre
        // points are worked out from the new tiles before one of them goes.
        Paths.RemoveNavRects(Paths.GetNavRects());
        const auto ring = AddRing(5);
        entity.Spatial->MoveTo(22, 22, 0);
        PathFinder finder;
        finder.FindPath(walker.Rect(), RectAt(38, 26));
        std::vector<glm::vec3> points;
        for (const auto& rect : finder.GetPath())
            points.push_back(rect->Center());
        const AgentModule::Job jobs[] = {MakeRef<FindPathJob>(goal, MoveSpeed::Walk, arrive),
            MakeRef<FollowPathJob>(goal, finder.GetPath(), arrive),
            MakeRef<FollowVectorPathJob>(points, arrive)};
        agent.AddBehaviourJob(jobs[kind]);
        Step(100);
        // The second kind meets a tile that still exists but now lies elsewhere, the others one
        // that is gone.
        kind == 1 ? ring[3]->MoveTo(0, 0) : Paths.RemoveNavRect(ring[3]);
        // A pause that is lifted at once comes after every 20 steps, so a job that lost its place
        // on resuming would not get round.
        for (int i = 0; i < 20; ++i) {
            Step(20);
            agent.WaitForInteraction(true);
            agent.WaitForInteraction(false);
        }
        // 100 + 20 x 20 = 500 steps have passed by now. More than 600 further ones show that he
        // took the long way, and passing true makes sure that he did not cut across the lawn.
        EXPECT_GT(Finish(true), 600);
        EXPECT_LE(walker.DistanceTo(goal), 0.4f);
        EXPECT_EQ(arrivals, kind + 1);
    }
}

TEST_F(Walking, APathJobNeedsPathsAtBothEndsButNoWayBetweenThem)
{
    Add(20, 20);
    // There is a tile under him but none at the goal, and the other two jobs get empty paths. All
    // three are dropped within four steps, and none may report an arrival.
    agent.AddBehaviourJob(MakeRef<FindPathJob>(glm::vec3(42, 0, 22), MoveSpeed::Run, arrive));
    agent.AddBehaviourJob(MakeRef<FollowPathJob>(glm::vec3(42, 0, 22), NavRects(), arrive));
    agent.AddBehaviourJob(MakeRef<FollowVectorPathJob>(std::vector<glm::vec3>(), arrive));
    EXPECT_EQ(Finish(), 4);
    EXPECT_EQ(arrivals, 0);

    // The second tile does not touch the first. Having paths at both ends is enough, and he
    // arrives although no chain of tiles joins them.
    Add(40, 20);
    agent.AddBehaviourJob(MakeRef<FindPathJob>(glm::vec3(42, 0, 22), MoveSpeed::Run, arrive));
    Finish();
    EXPECT_EQ(arrivals, 1);

    // Two waypoints that lie close together do not end it.
    agent.AddBehaviourJob(MakeRef<FollowVectorPathJob>(
        std::vector<glm::vec3>{{50, 0, 22}, {45.1, 0, 22}, {45, 0, 22}}, arrive));
    // He must end near x = 50, the first point of the list. Waypoints are thus taken from the
    // back: 45, 45.1, then 50.
    Finish();
    EXPECT_GT(walker.Position().x, 49.5f);
}

TEST_F(Walking, VisitorsStrollEverywhereAndNeverLeaveThePathsEvenAtAGate)
{
    AddRing(4);
    Add(20, 16);
    Add(20, 12); // It lies before the first row in which anybody strolls.
    // Four single cells, (36, 21) to (37, 22), form the gate between the ring and the tile at 38.
    // They are no strolling areas, yet visitors have to pass them to reach that tile.
    for (const int cell : {0, 1, 2, 3})
        Add(36 + cell / 2, 21 + cell % 2, 1, false);
    Add(38, 20);
    std::set<const NavRect*> seen;
    for (int i = 0; i < 10; ++i)
        AddVisitor(34, 22);
    for (int step = 0; step < 6000; ++step) {
        Step();
        for (const auto& visitor : Agents) {
            const auto rect = WalkerOf(*visitor).Rect();
            // Checked after each step and for each agent, so even a short cut over the lawn
            // between two tiles fails.
            ASSERT_TRUE(rect) << visitor->Spatial->Cell().ToString();
            seen.insert(rect.Get());
        }
    }
    // All rectangles are visited, gate cells included, except the one at (20, 12), which is why
    // one is taken off.
    EXPECT_EQ(seen.size(), Paths.GetNavRects().size() - 1);
    EXPECT_FALSE(seen.contains(RectAt(20, 12).Get()));
}

TEST_F(Walking, VisitorsVanishWithTheLastTileAndReturnWithOne)
{
    AddRing(3);
    const WalkerModule& visitor = WalkerOf(AddVisitor(22, 22));
    Step(100);
    Paths.RemoveNavRects(Paths.GetNavRects());
    Step(300);
    EXPECT_FALSE(visitor.IsShown());

    // A path that is laid under him shows him too, though nobody would be put on it.
    const world::Cell cell = visitor.Owner()->Spatial->Cell();
    const auto under = Add(cell.X(), cell.Y(), 1, false);
    Step();
    EXPECT_TRUE(visitor.IsShown());
    Paths.RemoveNavRect(under);
    Step();
    EXPECT_FALSE(visitor.IsShown());
    // Nothing lies under him now, so he has to be put on the new tile, wherever he was when he
    // vanished.
    const auto far = Add(48, 48);
    Step();
    EXPECT_TRUE(visitor.IsShown());
    EXPECT_EQ(visitor.Rect().Get(), far.Get());
}

// A behaviour that records what it is told and queues a wait if Waits is above zero. With Waits at
// zero it offers no job, so the next behaviour gets its turn.
struct Noting final : IAgentBehaviour {
    void FillQueue(JobQueue& jobs, world::GameEntity&, float timePassed, IAgentController&) override
    {
        Times.push_back(timePassed);
        if (Waits > 0)
            jobs.push_back(MakeRef<WaitForSecondsJob>(Waits));
    }
    void ResetTime() override { ++Resets; }

    float Waits = 0;
    std::vector<float> Times;
    int Resets = 0;
};

TEST_F(Walking, TheBehavioursOfTheStateAreAskedInOrderUntilOneHasAJob)
{
    const auto lazy = MakeRef<Noting>(), busy = MakeRef<Noting>(), last = MakeRef<Noting>(),
               other = MakeRef<Noting>();
    busy->Waits = 0.99f;
    for (const auto& behaviour : {lazy, busy, last})
        agent.AddBehaviour(behaviour);
    agent.AddBehaviour(other, "other");
    int finished = 0;
    const auto token = Bus.Subscribe<AllJobsFinishedMessage>([&](auto&) { ++finished; });
    Step(54);
    // In 54 steps the wait of 0.99 ends once, so the behaviours are asked twice. The first offers
    // nothing, is not reset and is told of about 1.04 the second time. The second gives a job on
    // both occasions and is reset on both, which is why the third is never asked.
    ASSERT_EQ(lazy->Times.size(), 2U);
    EXPECT_NEAR(lazy->Times[1], 1.04, 0.001);
    EXPECT_EQ(std::tuple(lazy->Resets, busy->Resets, last->Times.size(), finished), std::tuple(0, 2, 0U, 1));
    EXPECT_TRUE(agent.ContainsJob<WaitForSecondsJob>());
    EXPECT_FALSE(agent.ContainsJob<MoveToJob>());

    EXPECT_THROW(agent.SetState("unknown"), engine::Error);
    // Setting the state that is already in force must leave the running job alone. A change to
    // another state hands over to that state's behaviours by the next step, and GetBehaviour then
    // looks among those.
    agent.SetState("default");
    EXPECT_FALSE(agent.CurrentJob()->DoneForced);
    agent.SetState("other");
    Step();
    EXPECT_EQ(other->Times.size(), 1U);
    EXPECT_EQ(agent.GetBehaviour<Noting>(), other);
    EXPECT_FALSE(agent.GetBehaviour<StrollBehaviour>());
}

TEST_F(Walking, AMenuStopsOnlyAnAgentWithBehaviours)
{
    AddRing(3);
    const world::GameEntity& visitor = AddVisitor(22, 22);
    agent.AddBehaviourJob(MakeRef<MoveToJob>(glm::vec3(30, 0, 22), MoveSpeed::Run, arrive));
    Step(20);
    const glm::vec3 place = WalkerOf(visitor).Position();
    // Both agents get the same call. The first has no behaviours and carries on to his goal, while
    // the visitor stands still until the menu is closed and moves again with the next step.
    agent.OnContextMenuPreOpen();
    AgentOf(visitor).OnContextMenuPreOpen();
    Step(200);
    EXPECT_EQ(arrivals, 1);
    EXPECT_EQ(WalkerOf(visitor).Position(), place);
    AgentOf(visitor).OnContextMenuClosed();
    Step();
    EXPECT_NE(WalkerOf(visitor).Position(), place);
}

}
}
