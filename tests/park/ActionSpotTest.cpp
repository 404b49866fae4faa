#include "park/spots/AnimationActionSpot.h"
#include "park/spots/WaitInQueueJob.h"
#include "support/Program.h"
#include "support/Strollers.h"

#include <gtest/gtest.h>

namespace park {
namespace {

using engine::MakeRef;

// A row of tiles along z with x from 20 to 23, which ends at the row 36.
struct ActionSpots : testing::Test, test::Program, test::Strollers {
    ActionSpots()
    {
        for (int y = 20; y < 36; y += 4)
            Strollers::Add(20, y);
    }

    template <class Spot>
    Spot& Place(const std::string& component)
    {
        Spot& spot =
            *Program::Add("Stall at=\"22 0 37\"\n    Seat at=\"0 0 -1.1\"\n    Spot at=\"0 0 -1.5\" + "
                + component + " ParentPosition=@Stall")
                 .template GetBelow<Spot>();
        Paths.RegisterActionSpot(&spot);
        return spot;
    }

    world::GameEntity& Queue(QueuedActionSpot& spot, int y)
    {
        world::GameEntity& visitor = AddWalker(22, y);
        AgentOf(visitor).AddBehaviourJob(MakeRef<WaitInQueueJob>(spot, visitor));
        return visitor;
    }

    using Strollers::Step;
};

// The ways in which a visit can end before its time.
const std::function<void(world::GameEntity&)> kInterruptions[] = {
    [](world::GameEntity& visitor) {
        test::Strollers::AgentOf(visitor).CancelCurrentJob();
        test::Strollers::AgentOf(visitor).CancelPendingJobs();
        test::Strollers::AgentOf(visitor).WaitForInteraction(true);
    },
    [](world::GameEntity& visitor) {
        test::Strollers::AgentOf(visitor).DropJobs();
        visitor.GetModule<AnimationModule>()->Reset();
        visitor.SetCurrentState(world::GameEntityState::Placing);
    },
    [](world::GameEntity& visitor) { visitor.Dispose(); },
};

TEST_F(ActionSpots, ALineMovesUpAndIsServedInTheOrderOfArrival)
{
    auto& spot = Place<QueuedActionSpot>("OrderedQueuedActionSpot Animation=wave");
    for (const int y : {21, 33, 30, 26})
        Queue(spot, y);
    Step(400);
    for (size_t i = 1; i < Agents.size(); ++i)
        EXPECT_LE(WalkerOf(*Agents[i]).DistanceTo({22, 0, 35.5 - 1.25 * static_cast<double>(i)}), 0.5f);

    AgentOf(*Agents[2]).CancelCurrentJob();
    std::vector<size_t> served;
    for (int step = 0; step < 1000; ++step) {
        Step();
        for (size_t i = 0; i < Agents.size(); ++i) {
            if (FigureOf(*Agents[i]).Player().CurrentAnimation() && (served.empty() || served.back() != i)) {
                served.push_back(i);
                EXPECT_LE(WalkerOf(*Agents[i]).DistanceTo(spot.WorldPos()), 0.5f);
            }
        }
    }
    EXPECT_EQ(served, (std::vector<size_t>{0, 1, 3}));
    EXPECT_EQ(spot.QueueLength(), 0);
    EXPECT_FALSE(spot.CanExecuteAction(*Agents[0]));
}

TEST_F(ActionSpots, AFanHasRingsAndALimit)
{
    auto& spot = Place<QueuedActionSpot>("UnorderedQueuedActionSpot");
    for (int i = 0; i < 31; ++i)
        Queue(spot, 30);
    EXPECT_EQ(spot.QueueLength(), 30);
    EXPECT_TRUE(AgentOf(*Agents[30]).BehaviourJobs().front()->DoneForced);
    for (const auto& [index, radius, degrees] :
        {std::tuple(0U, 0.f, 0.f), {4, 0, 0}, {5, 1.2f, 190 + 160 / 11.f}, {15, 1, 190}}) {
        const glm::vec3 way(std::cos(glm::radians(degrees)), 0, std::sin(glm::radians(degrees)));
        EXPECT_LT(glm::distance(spot.NewPosInQueue(*Agents[index]), spot.WorldPos() + radius * way), 0.001f)
            << index;
    }
    spot.Transform().SetLocalAngles({0, 90, 0});
    EXPECT_NEAR(spot.NewPosInQueue(*Agents[10]).x, spot.WorldPos().x - 1.4f, 0.1f); // away from the object
    Step(2);
    spot.CancelAllJobs();
    Step(2);
    EXPECT_EQ(spot.QueueLength(), 0);
    for (const auto& visitor : Agents)
        EXPECT_TRUE(AgentOf(*visitor).IsIdle());
}

TEST_F(ActionSpots, NoInterruptionLeavesASpotTakenOrAQueueBlocked)
{
    for (const char* kind :
        {"WorldActionSpot State=sitting Seconds=2 Seat=@Seat", "OrderedQueuedActionSpot Animation=wave"}) {
        auto& spot = Place<WorldActionSpot>(kind);
        const auto* const queue = dynamic_cast<QueuedActionSpot*>(&spot);
        const auto isTaken = [&] { return spot.Occupied() || (queue && queue->QueueLength() > 0); };
        for (const auto& interrupt : kInterruptions) {
            for (int steps = 1; steps < 150; steps += 4) {
                world::GameEntity& visitor = AddVisitor(22, 33);
                Step(steps);
                ASSERT_TRUE(isTaken()) << kind << " " << steps;
                interrupt(visitor);
                Step(110); // An animation that has begun plays to its end.
                ASSERT_FALSE(isTaken()) << kind << " " << steps;
                visitor.Dispose();
                Agents.clear();
            }
        }
        Paths.UnRegisterActionSpot(&spot);
    }
}

TEST_F(ActionSpots, AVisitorSitsExactlyOnTheSeatLeavesAndComesBack)
{
    auto& spot = Place<WorldActionSpot>("WorldActionSpot State=sitting Seconds=1 Seat=@Seat");
    const world::GameEntity& visitor = AddVisitor(22, 33);
    int visits = 0;
    bool wasAway = true;
    for (int step = 0; step < 4000; ++step) {
        const bool wasTaken = spot.Occupied();
        Step();
        wasAway |= WalkerOf(visitor).Rect() != RectAt(22, 33);
        if (spot.Occupied() && !wasTaken) {
            ASSERT_TRUE(std::exchange(wasAway, false));
            ++visits;
        }
        if (FigureOf(visitor).CurrentStateName() == "sitting") {
            ASSERT_LT(WalkerOf(visitor).DistanceTo({22, 0, 35.9}), 0.01f);
        }
    }
    EXPECT_GE(visits, 3);
}

TEST_F(ActionSpots, TheCellsAroundAnObjectFollowItAndGoWithIt)
{
    const auto bed = MakeEntity(24, 24, 3, 3);
    const auto provider = MakeRef<AnimationSpotProviderModule>(Paths, "wave");
    bed->AddModule(provider);
    bed->SetCurrentState(world::GameEntityState::Default);
    EXPECT_EQ(Paths.GetActionSpots().size(), 12U);

    const world::GameEntity& visitor = AddVisitor(22, 22);
    provider->OccupyAllActionSpots(true);
    Step(3000);
    EXPECT_EQ(FigureOf(visitor).Player().StartCount(), 0U);
    provider->OccupyAllActionSpots(false);
    for (int step = 0; step < 20'000 && !FigureOf(visitor).Player().CurrentAnimation(); ++step)
        Step();
    EXPECT_GT(WalkerOf(visitor).Forward().x, 0.7f);
    EXPECT_EQ(visitor.Spatial->Cell().X(), 23);

    bed->Spatial->MoveTo(24, 28, 0);
    bed->SetCurrentState(world::GameEntityState::Default);
    EXPECT_EQ(RectAt(22, 25)->GetActionSpots().size(), 0U);
    EXPECT_EQ(RectAt(22, 29)->GetActionSpots().size(), 3U);
    Step(200);
    bed->Dispose();
    EXPECT_TRUE(Paths.GetActionSpots().empty());
}

}
}
