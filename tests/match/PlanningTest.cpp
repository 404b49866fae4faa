/*
 * Tests how plans are made, limited, taken back, written as text and checked when they come from a
 * stranger. Planning sets up a cleared pitch with the ball at home1, and short strings such as
 * "kr" stand for the order of kicks and runs in his plan. The first tests check where targets end
 * up, the middle ones what gestures and taps do to existing steps and ghosts. The last ones send
 * hand-written JSON to an online match and look at whether it ends.
 */
#include "match/actions/ActionLists.h"
#include "match/pieces/GoalBehaviourModule.h"
#include "park/InstanceManager.h"
#include "support/Match.h"

#include <fmt/format.h>

namespace match {
namespace {

using test::At;
using test::IsAt;

class Planning : public testing::Test, public test::Match {
protected:
    using test::Match::Run;

    // Starts a new match each time, so a test may call it in a loop.
    void Begin(int stats = 4)
    {
        Start({.HomeStats = stats});
        ClearPitch();
        GiveBall("home1", 42, 30);
    }

    // Plans and previews steps for the ball's holder: "k" is a kick, "r" a run.
    void PlanSteps(const std::string& steps)
    {
        for (const char step : steps) {
            if (step == 'r')
                Run("home1", 42, 45);
            else
                Kick<PassBallInput>("home1", 48, 36);
        }
        // No steps means no plan, and then there is nothing to preview.
        if (const auto plan = Player("home1").GetInput())
            plan->StartPreview();
    }

    std::string Steps() const
    {
        std::string steps;
        if (const auto plan = Player("home1").GetInput()) {
            // Shots and kickoffs would count as "k" too; whatever is not a ball input is taken for
            // a run.
            for (const auto& step : plan->Inputs())
                steps += engine::RefCast<BallInput>(step) ? 'k' : 'r';
        }
        return steps;
    }

    // Ghosts live in the park's entity manager but not in the match's own list, so the difference
    // in size is their number.
    size_t Ghosts()
    {
        return Stadium.Services()
                   .GetService<park::IInstanceManager>()
                   ->Current()
                   .EntityManager->GetEntities()
                   .size()
            - Game->GetEntities().size();
    }
};

TEST(GameExtensions, RotationsGoFromYToXAndRotateTheOtherWay)
{
    // Zero degrees points along y and 90 along x, whereas Rotate turns (1, 0) by 90 degrees to (0,
    // 1).
    EXPECT_TRUE(IsAt(Forward(90), 1, 0));
    EXPECT_TRUE(IsAt(Rotate({1, 0}, 90), 0, 1));
    EXPECT_TRUE(IsAt(NearestPointOnLine(FixedVector2(), {0, 2}, {3, -1}), 0, -1));
    // The factor 5 shows that the distance does not matter. A point has no direction to itself,
    // which gives 0 below.
    for (const int degrees : {0, 90, 180, -90, -135})
        EXPECT_NEAR(static_cast<double>(RotationTowards({}, Forward(degrees) * 5)), degrees, 0.01);
    EXPECT_EQ(RotationTowards({1, 1}, {1, 1}), 0);
}

TEST_F(Planning, RangesFollowTheStats)
{
    struct Case {
        int Stats;
        double Run, Pass, Shot, Kickoff;
    };
    // The ranges grow evenly with the stats. A run gains 0.54 for each point: 7.8 + 5 * 0.54 =
    // 10.5 and 7.8 + 10 * 0.54 = 13.2.
    for (const Case given :
        {Case{0, 7.8, 7.8, 6.72, 11}, Case{5, 10.5, 9.96, 10.08, 19.5}, Case{10, 13.2, 12.12, 13.44, 28}}) {
        Begin(given.Stats);
        Place("home2", 50, 30);
        // The aims lie far beyond reach, so each target shows the range itself, counted from where
        // the piece stands.
        EXPECT_TRUE(IsAt(Run("home2", 50, 60)->Target, 50, 30 + given.Run));
        EXPECT_TRUE(IsAt(Kick<PassBallInput>("home1", 42, 70)->Target, 42, 30 + given.Pass));
        EXPECT_TRUE(IsAt(Kick<ShootBallInput>("home1", 42, 70)->Target, 42, 30 + given.Shot));
        EXPECT_TRUE(IsAt(Kick<KickoffInput>("home0", 42, 70)->Target, 42, 19 + given.Kickoff));
        // Without a kick in the plan the runner keeps the ball, which cuts his range to 55
        // percent: 13.2 becomes 7.26.
        Player("home1").RemoveInput();
        EXPECT_TRUE(IsAt(Run("home1", 42, 60)->Target, 42, 30 + given.Run * 0.55));
    }
}

TEST_F(Planning, ALongKickStaysTheFartherFromTheLinesTheWorseTheKeeperKicks)
{
    // The margin shrinks by 0.5 for each point: with 4 the aim at x = 26 moves to 30.75, with 10
    // to 27.75. The y stays as aimed.
    for (const auto& [stats, margin] : {std::pair{4, 3.5}, {10, 0.5}}) {
        Begin(stats);
        GiveBall("home0", 42, 20);
        KickoffInput kick(Player("home0"));
        kick.StartPreview();
        kick.SetMove(At(26, 25));
        EXPECT_TRUE(IsAt(kick.Target, 27.25 + margin, 25));
        // The kick is a local object that no player holds, so its preview is ended before it goes
        // out of scope.
        kick.StopPreview();
    }
}

TEST_F(Planning, RunsEndInTheirAreaAndAwayFromTeamMates)
{
    Begin();
    Place("home2", 52, 40);
    Place("home3", 46, 40);
    Place("home4", 46, 46);
    // With stats of 4 he could run 9.96, so it is his area that stops him after 3.825.
    EXPECT_TRUE(IsAt(Run("home2", 60, 40)->Target, 55.825, 40));
    EXPECT_TRUE(IsAt(Run("home0", 30, 19.5)->Target, 38.775, 19.5, 0.2));
    Run("home3", 46, 43)->StartPreview();
    // The ghost of home3 waits at y = 43, and home4 is kept 2 away from it, though home3 himself
    // still stands at 40.
    EXPECT_TRUE(IsAt(Run("home4", 46, 44)->Target, 46, 45)); // The ghost counts.
}

TEST_F(Planning, AWayIntoTheGoalIsToldFromOnePastIt)
{
    Begin();
    const GoalBehaviourModule& goal = Game->GetGoalForTeam(Game->OpponentTeam());
    const auto leadsIn = [&](FixedVector2 target) {
        const FixedVector2 start = At(40, 50);
        return goal.Raycast(start, target - start, Distance(start, target)).has_value();
    };
    // The second way has the same x but stops short, and the third goes just as deep but too far
    // to the side.
    EXPECT_TRUE(leadsIn(At(44, 63)));
    EXPECT_FALSE(leadsIn(At(44, 60)));
    EXPECT_FALSE(leadsIn(At(48, 63)));
}

TEST_F(Planning, AGestureKeepsTheStepsThatItDoesNotReplaceAndACancelGivesAllBack)
{
    // During is what is left of the plan once the gesture has begun, and the last three fields are
    // what the request must say.
    struct Case {
        const char* Before;
        bool OnGhost;
        match::Gesture Gesture;
        const char* During;
        bool Runs, HasBall, ComesFirst;
    };
    // A gesture drops the step that it replaces and those that no longer fit. With "kr", holding
    // the player redoes the run after the pass, so he runs without the ball. Dragging the ball
    // redoes the pass and keeps the run, so the new kick has to go first. With "rk", a new run
    // from the start drops the kick as well.
    const Case cases[] = {
        {"", false, Gesture::Hold, "", true, true, false},
        {"rk", false, Gesture::Hold, "", true, true, false},
        {"k", false, Gesture::Hold, "k", true, false, false},
        {"kr", false, Gesture::Hold, "k", true, false, false},
        {"r", false, Gesture::DragBall, "", false, true, false},
        {"k", false, Gesture::DragBall, "", false, true, false},
        {"kr", false, Gesture::DragBall, "r", false, true, true},
        {"rk", true, Gesture::Hold, "", true, true, false},
        {"kr", true, Gesture::Hold, "k", true, false, false},
        {"rk", true, Gesture::DragBall, "r", false, true, false},
        {"kr", true, Gesture::DragBall, "r", false, true, false},
    };
    for (const Case& given : cases) {
        // The index of the case, which works because the loop takes a reference into the array and
        // not a copy.
        SCOPED_TRACE(&given - cases);
        Begin();
        PlanSteps(given.Before);
        BasePlayerDataProvider& player = Player("home1");
        // The text holds the targets too, so comparing it shows more than the order of the steps.
        const auto written = [&] { return player.GetInput() ? WriteActions({player.GetInput()}) : ""; };
        const std::string before = written();
        const size_t ghosts = Ghosts();

        const PlanRequest request =
            *(given.OnGhost ? *player.GetGhost() : player).BeginPlanning(given.Gesture);
        EXPECT_EQ(Steps(), given.During);
        EXPECT_EQ(request.MovePlayer, given.Runs);
        EXPECT_EQ(request.HasBallPossession, given.HasBall);
        EXPECT_EQ(request.InsertInputAsFirst, given.ComesFirst);
        EXPECT_TRUE(request.Player->Selected());

        // Cancelled on the piece that the request names, which need not be the one that was
        // grabbed.
        request.Player->CancelPlanning();
        EXPECT_EQ(written(), before);
        EXPECT_EQ(Ghosts(), ghosts);
    }
}

TEST_F(Planning, TapsTakeStepsBack)
{
    // Taking back a run also takes the kick that came after it, but leaves one that came before.
    for (const auto& [before, after] : {std::pair{"rk", ""}, {"kr", "k"}, {"r", ""}, {"k", "k"}}) {
        Begin();
        PlanSteps(before);
        Player("home1").TakeBackRun();
        EXPECT_EQ(Steps(), after);
    }

    // Without the pass before it, the run carries the ball.
    Begin(10);
    PlanSteps("kr");
    // The pass comes before the run, so it is taken back at the player and not at his ghost.
    EXPECT_FALSE(Player("home1").GetGhost()->TakeBackKick());
    EXPECT_TRUE(Player("home1").TakeBackKick());
    // The run now carries the ball and shrinks from 13.2 to 7.26, so the ghost moves back to 30 +
    // 7.26.
    EXPECT_TRUE(IsAt(Player("home1").GetGhost()->Position(), 42, 37.26));
}

TEST_F(Planning, AKickThatIsPlannedOnAGhostStartsThere)
{
    Begin(10);
    PlanSteps("r");
    const auto ghost = Player("home1").GetGhost();
    const auto pass = engine::MakeRef<PassBallInput>(*ghost);
    pass->SetMove(At(42, 70));
    ghost->SetInput(pass);

    EXPECT_EQ(Steps(), "rk");
    // The full pass range of 12.12 counts from the end of the run.
    EXPECT_TRUE(IsAt(pass->Target, 42, 37.26 + 12.12));
}

TEST_F(Planning, NobodyPlansForTheOpponentOrAfterTheTurn)
{
    Begin();
    EXPECT_FALSE(Player("away1").BeginPlanning(Gesture::Hold));
    PlanSteps("rk");
    Game->EndOwnTurn();
    EXPECT_FALSE(Player("home2").BeginPlanning(Gesture::Hold));
    // The end of the own turn also removes the ghosts of the plan that was just made.
    EXPECT_EQ(Ghosts(), 0u);
}

TEST_F(Planning, AKeeperMustPlayTheBallInHisSecondTurnAndNeverShort)
{
    Begin(0);
    GiveBall("home0", 42, 20);
    BasePlayerDataProvider& keeper = Player("home0");
    PlayTurn();
    // Both aims are 3.8 away from the keeper, too short to be accepted, so he is left without a
    // plan.
    Kick<PassBallInput>("home0", 42, 23.8);
    Kick<KickoffInput>("home0", 42, 23.8);
    EXPECT_FALSE(keeper.GetInput());
    PlayTurn();

    const auto target = [&] { return keeper.GetInput()->First<PassBallInput>()->Target; };
    // Nobody planned this pass: it goes straight ahead by 7.8, the whole range with stats of 0.
    EXPECT_TRUE(IsAt(target(), 42, 27.8));
    keeper.TakeBackKick();
    // A tap does not take this pass away; a new pass of his own replaces it below.
    EXPECT_TRUE(IsAt(target(), 42, 27.8));
    keeper.BeginPlanning(Gesture::Hold);
    Kick<PassBallInput>("home0", 46, 22);
    EXPECT_TRUE(IsAt(target(), 46, 22));
}

TEST_F(Planning, APlanSurvivesItsTextBitForBit)
{
    Begin();
    const auto run = Run("home1", 43.1234567, 33.7654321);
    const auto pass = Kick<PassBallInput>("home1", 50, 50);

    // Run and pass belong to one player, so they travel as one entry with two steps. The targets
    // are compared exactly, without a tolerance.
    const Actions read = ReadActions(*Game, WriteActions({Player("home1").GetInput()}));

    ASSERT_EQ(read.size(), 1u);
    const Actions steps = StepsOf(read[0]);
    ASSERT_EQ(steps.size(), 2u);
    EXPECT_EQ(engine::RefCast<PlayerMoveInput>(steps[0])->Target, run->Target);
    EXPECT_EQ(engine::RefCast<PassBallInput>(steps[1])->Target, pass->Target);
}

// Targets are written as the raw fixed-point numbers. The extra field must not matter to the
// reader, since the plans that count as honest below contain it too. Doubled braces are how fmt
// writes a single one.
std::string Step(const char* type, const char* id, double x, double y)
{
    return fmt::format(R"({{"type":"{}","player_id":"{}","target":[{},{}],"unknown":1}})", type, id,
        Fixed(x).Raw, Fixed(y).Raw);
}

std::string Chain(const std::string& steps) { return R"({"type":"ChainInput","inputs":[)" + steps + "]}"; }

TEST_F(Planning, AStrangersKeeperKeepsTheRulesOfOurs)
{
    // Lets the keeper hold the ball for the given number of turns with empty plans, then sends the
    // entries and tells whether that ended the match.
    const auto isRefused = [&](int turnsWithBall, const std::string& entries) {
        StartOnline();
        ClearPitch();
        GiveBall("away0", 42, 60);
        for (int turn = 0; turn <= turnsWithBall; ++turn) {
            Game->EndOpponentTurn();
            Game->ReceiveOpponentActions(turn < turnsWithBall ? "[]" : "[" + entries + "]");
            // An end before the last turn would make the answer worthless.
            EXPECT_TRUE(turn == turnsWithBall || !Game->IsEnded());
            PlayTurn();
        }
        return Game->IsEnded();
    };

    // One turn of waiting is allowed, after two he must play the ball, and an empty chain does not
    // count as doing so. From y = 60 a pass to 56 is long enough with 4, while 56.2 is refused
    // with 3.8, even when he need not kick yet.
    EXPECT_FALSE(isRefused(1, ""));
    EXPECT_TRUE(isRefused(2, ""));
    EXPECT_TRUE(isRefused(2, Chain("")));
    EXPECT_FALSE(isRefused(2, Step("PassBallInput", "away0", 42, 56)));
    EXPECT_FALSE(isRefused(2, Step("KickoffInput", "away0", 42, 45)));
    EXPECT_TRUE(isRefused(2, Step("KickoffInput", "away0", 42, 60)));
    EXPECT_TRUE(isRefused(2, Step("KickoffInput", "away0", 42, 56.2)));
    EXPECT_TRUE(isRefused(1, Step("PassBallInput", "away0", 42, 56.2)));
    EXPECT_TRUE(isRefused(1, Step("ShootBallInput", "away0", 42, 56)));
    EXPECT_TRUE(isRefused(1, Step("PlayerMoveInput", "away0", 43, 60)));
}

TEST_F(Planning, AScriptedKeeperKicksFarEnoughWhenHisMatesStandCloseBy)
{
    for (int seed = 0; seed < 12; ++seed) {
        Start();
        // All his mates stand 1 away, so a pass aimed straight at one of them would be too short.
        for (const auto& player : Game->GetEntitesForTeam(Game->OpponentTeam()))
            Place(player->Id(), 42, 59);
        GiveBall("away0", 42, 60);
        const Actions plan =
            devtools::MakeScriptedSide(seed)->CreateOpponentActions(*Game, Game->OpponentTeam());
        EXPECT_NO_THROW(CheckActions(*Game, Game->OpponentTeam(), {plan.front()})) << seed;
    }
}

TEST_F(Planning, AHostilePlanLosesTheMatchBeforeAnythingMoves)
{
    const auto isRefused = [&](const std::string& entries) {
        StartOnline({.AwayStats = 0});
        ClearPitch();
        GiveBall("away1", 42, 50);
        Game->EndOpponentTurn();
        Game->ReceiveOpponentActions("[" + entries + "]");
        Game->EndOwnTurn();
        // Exactly one of the two must hold: an accepted plan is being carried out, a refused one
        // has ended the match before the turn runs.
        EXPECT_NE(Game->HasFlag(TurnFlags::Executing), Game->IsEnded());
        return Game->IsEnded() && Game->Result()->Winner == match_flow::Result::HomeWin;
    };
    // With stats of 0 the runner reaches 7.8, or 4.29 with the ball. From y = 50 the run of 4 is
    // fine, but the far run of 7.5 needs a pass before it. The far pass of 11 is too long from
    // there, yet only 7 from the end of the run at 46.
    const std::string run = Step("PlayerMoveInput", "away1", 42, 46);
    const std::string farRun = Step("PlayerMoveInput", "away1", 42, 42.5);
    const std::string pass = Step("PassBallInput", "away1", 42, 43);
    const std::string farPass = Step("PassBallInput", "away1", 42, 39);

    for (const std::string& honest :
        {std::string(), Chain(""), run, Chain(pass + "," + farRun), Chain(run + "," + farPass)})
        EXPECT_FALSE(isRefused(honest)) << honest;
    // Besides broken text and steps of the wrong player or type, the list holds steps that are
    // fine elsewhere: the far ones alone, or a run and a pass of one player as two entries instead
    // of a chain. The last two are very long and very deeply nested.
    const std::string hostile[] = {
        "{",
        "null",
        Step("BallInput", "away1", 42, 46),
        Step("PlayerMoveInput", "home1", 30, 28),
        Step("PlayerMoveInput", "nobody", 42, 46),
        Step("PlayerMoveInput", "away2", 24, 46),
        Step("PlayerMoveInput", "away0", 42, 55),
        Step("PassBallInput", "away2", 30, 46),
        Step("PassBallInput", "away1", 1e9, 46),
        Step("KickoffInput", "away1", 42, 46),
        R"({"type":"PassBallInput","player_id":"away1","target":[1]})",
        farRun,
        farPass,
        run + "," + pass,
        Chain(run + "," + run),
        Chain(pass + "," + run + "," + farPass),
        Chain(run + "," + Step("PlayerMoveInput", "away2", 30, 46)),
        Chain(Chain(run)),
        std::string(70'000, ' '),
        std::string(500, '[') + std::string(500, ']'),
    };
    for (const std::string& entries : hostile)
        EXPECT_TRUE(isRefused(entries)) << entries.substr(0, 200);
}

}
}
