/*
 * Tests single pieces of a match without playing turns: vector helpers, the contacts that the
 * physics reports, the jobs that move a player, and the text of a team. Witness turns contacts
 * into a short log that can be compared as a whole. The MatchPieces fixture starts a match on a
 * cleared pitch and steps its jobs and physics by hand, so a test can pause a job between two
 * steps.
 */
#include "engine/base/Json.h"
#include "match/GameSimulator.h"
#include "match/pieces/PlayerBehaviourModule.h"
#include "support/Match.h"
#include "world/GameEntity.h"

namespace match {
namespace {

using test::At;
using test::IsAt;

TEST(GameExtensions, WorkInThreeDimensionsToo)
{
    EXPECT_EQ(RestrictDistance(glm::vec3(1, 8, 0), glm::vec3(1, 0, 0), 4), glm::vec3(1, 4, 0));
    EXPECT_EQ(RestrictDistance(glm::vec3(1, 3, 0), glm::vec3(1, 0, 0), 4), glm::vec3(1, 3, 0));
    EXPECT_EQ(RestrictDistance(FixedVector3{1, 0, 8}, FixedVector3{1, 0, 0}, 4), (FixedVector3{1, 0, 4}));
    // The line has no ends and its direction need not have length 1: the offset (2, 5, -1) times
    // (0, 0, 2) is -2, divided by 4 gives -0.5, and half the direction backwards from the start is
    // z = -1.
    EXPECT_EQ(NearestPointOnLine(FixedVector3{1, 0, 0}, {0, 0, 2}, {3, 5, -1}), (FixedVector3{1, 0, -1}));
}

// A circle that notes its contacts, and those that last only once.
struct Witness final : PhysicsListenerModule {
    Witness(bool isTrigger, bool hearsStays)
        : PhysicsListenerModule(nullptr, nullptr)
        , IsTrigger(isTrigger)
        , Asks(hearsStays)
    {
    }

    std::vector<engine::BodyDefinition> Shapes() const override
    {
        return {
            {.Outline = engine::Shape::Circle(1), .Layer = Asks ? "Ball" : "Goal", .IsTrigger = IsTrigger}};
    }
    bool HearsStays() const override { return Asks; }
    void OnCollisionEnter(const Collision&) override { Note("hit "); }
    void OnCollisionStay(const Collision&) override { Note("touch "); }
    void OnCollisionExit(const Collision&) override { Note("part "); }
    void OnTriggerEnter(const Collision&) override { Note("enter "); }
    void OnTriggerStay(const Collision&) override { Note("stay "); }
    void OnTriggerExit(const Collision&) override { Note("exit "); }
    // A word equal to the last one is dropped, so a contact that is reported in several steps in a
    // row shows up once.
    void Note(const std::string& word) { Log += Log.ends_with(word) ? "" : word; }

    const bool IsTrigger, Asks;
    std::string Log;
};

TEST(Pitch, TellsAllEndsOfContactsAndThoseThatLastOnlyToWhoAsks)
{
    for (const bool isTrigger : {false, true}) {
        Pitch pitch(1);
        Witness asking(false, true), other(isTrigger, false);
        const int body = pitch.Join(asking, At(40, 40), 0, asking.Shapes());
        const int otherBody = pitch.Join(other, At(41, 40), 0, other.Shapes());
        // Two circles of radius 1 overlap at a distance of 1 and are apart at 6, so the three
        // steps begin, continue and end one contact.
        for (const double x : {40, 40, 35}) {
            // Both bodies are put back before each step, because solid ones may have pushed each
            // other away in the step before.
            pitch.World.SetPosition(body, At(x, 40));
            pitch.World.SetPosition(otherBody, At(41, 40));
            pitch.World.Step();
        }
        // One trigger is enough to make it a trigger contact for both sides, although the asking
        // circle is solid in both rounds.
        EXPECT_EQ(asking.Log, isTrigger ? "enter stay exit " : "hit touch part ");
        EXPECT_EQ(other.Log, isTrigger ? "enter exit " : "hit part ");
    }
}

class MatchPieces : public testing::Test, public test::Match {
protected:
    MatchPieces()
    {
        Start();
        ClearPitch();
        Place("home1", 42, 30);
    }

    // Moves the jobs and the physics, outside of a turn.
    void Step(int steps)
    {
        // Jobs come first, so the physics step already works with what they have just set.
        for (int step = 0; step < steps; ++step) {
            Game->Update();
            Game->Pitch().World.Step();
        }
    }
};

TEST_F(MatchPieces, ARunGoesBackwardsOrEndsWithALook)
{
    BasePlayerDataProvider& runner = Player("home1");
    int arrivals = 0;
    // The last argument makes him run backwards: he goes towards greater x and looks the other
    // way. The callback must come once, although the steps go on after the arrival.
    runner.PhysicsModule().MoveToPosition(
        At(46, 30), [&] { ++arrivals; }, true);
    Step(50);
    EXPECT_TRUE(IsAt(runner.Position(), 46, 30));
    EXPECT_TRUE(IsAt(runner.Transform().Forward(), -1, 0));
    EXPECT_EQ(arrivals, 1);

    // The last point is where he looks at the end: from (42, 30) to (42, 20) is the direction (0,
    // -1).
    runner.PhysicsModule().Agent().AddBehaviourJob(
        engine::MakeRef<FPMoveToJob>(At(42, 30), runner, nullptr, At(42, 20)));
    Step(50);
    EXPECT_TRUE(IsAt(runner.Position(), 42, 30));
    EXPECT_TRUE(IsAt(runner.Transform().Forward(), 0, -1));
}

TEST_F(MatchPieces, APausedRunArrivesOnlyWhenItIsResumed)
{
    BasePlayerDataProvider& runner = Player("home1");
    // The second round starts at 44, where the first one ended, and runs back to 42.
    for (const bool backwards : {false, true}) {
        const double x = backwards ? 42 : 44;
        bool hasArrived = false;
        runner.PhysicsModule().MoveToPosition(
            At(x, 30), [&] { hasArrived = true; }, backwards);
        Step(5);
        // A pause holds back the arrival, not the movement that is under way, so he gets to the
        // target while the callback waits.
        runner.PhysicsModule().Agent().WaitForInteraction(true);
        Step(50);
        EXPECT_TRUE(IsAt(runner.Position(), x, 30, 0.1));
        EXPECT_FALSE(hasArrived);
        runner.PhysicsModule().Agent().WaitForInteraction(false);
        Step(2);
        EXPECT_TRUE(hasArrived);
    }
}

TEST_F(MatchPieces, AResumedDiveSetsTheBallsSpeedAnew)
{
    BasePlayerDataProvider& keeper = Player("home0");
    park::AgentModule& agent = keeper.PhysicsModule().Agent();
    FixedPointPositionModule& ball = Game->GetBall()->RootPosition();
    const FixedVector2 hands = keeper.Position() + At(1, 0);
    // Sends the ball at speed 20 towards the hands from the given distance and returns its speed
    // after the act.
    const auto speedFrom = [&](double distance, const std::function<void()>& act) {
        ball.SetPosition(hands + At(0, distance));
        ball.SetVelocity(At(0, -20));
        act();
        return static_cast<double>(Length(ball.Velocity()));
    };
    agent.AddBehaviourJob(engine::MakeRef<GoalkeeperJumpJob>(hands, keeper, ball, [] {}));
    // The job sets the speed by the distance left: 4 gives 6, and below 2 gives 3.
    EXPECT_NEAR(speedFrom(4, [&] { Game->Update(); }), 6, 0.01);
    EXPECT_NEAR(speedFrom(2, [&] { agent.WaitForInteraction(false); }), 20, 0.01); // It was not paused.
    agent.WaitForInteraction(true);
    EXPECT_NEAR(speedFrom(2, [&] { agent.WaitForInteraction(false); }), 3, 0.01);
}

TEST_F(MatchPieces, ASideIsWrittenAsItsGoalsAndItsUser)
{
    GameTeam team = Game->UserTeam();
    team.Goals = 2;
    EXPECT_EQ(engine::ToJson(team), R"({"goals":2,"user_id":"home"})");
}

}
}
