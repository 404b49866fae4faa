#include "match/GameSimulator.h"

#include "match/pieces/PlayerBehaviourModule.h"
#include "park/agents/BehaviourJobs.h"
#include "support/Match.h"

#include <algorithm>

namespace match {
namespace {

using test::IsAt;

class Simulation : public testing::Test, public test::Match {
protected:
    using test::Match::Run;

    void Begin(const devtools::SampleOptions& options = {})
    {
        Start(options);
        ClearPitch();
    }
    FixedVector2 Ball() const { return Game->GetBall()->Position(); }
    uint64_t DrawsOfTurn() const
    {
        return Game->History().back().Draws - Game->History().back().DrawsAtStart;
    }
};

TEST_F(Simulation, ARunnerTakesTheBallAlongAndPassesFromWhereHeArrives)
{
    Begin();
    GiveBall("home1", 40, 30);
    Run("home1", 44, 30);
    Kick<PassBallInput>("home1", 44, 34);
    PlayTurn();

    EXPECT_TRUE(IsAt(Player("home1").Position(), 44, 30));
    EXPECT_TRUE(IsAt(Ball(), 44, 30.7 + 4 * 1.7, 0.2));
    EXPECT_EQ(DrawsOfTurn(), 0u); // A short pass is exact.
}

TEST_F(Simulation, AKickLeavesTheFootWithoutDelay)
{
    for (const bool shoots : {false, true}) {
        Begin();
        GiveBall("home1", 42, 30);
        if (shoots)
            Kick<ShootBallInput>("home1", 42, 34);
        else
            Kick<PassBallInput>("home1", 42, 34);
        Game->EndOwnTurn();
        for (int step = 0; step < 30; ++step)
            Game->Update();
        EXPECT_EQ(Holder(), "");
    }
}

TEST_F(Simulation, ALongPassDrawsTwiceAndStraysToBothSidesWithinItsCone)
{
    double left = 42, right = 42;
    for (int seed = 0; seed < 12; ++seed) {
        Begin({.Seed = seed, .HomeStats = 0});
        GiveBall("home1", 42, 30);
        Kick<PassBallInput>("home1", 42, 60);
        PlayTurn();
        EXPECT_EQ(DrawsOfTurn(), 2u);
        left = std::min(left, static_cast<double>(Ball().X));
        right = std::max(right, static_cast<double>(Ball().X));
    }
    EXPECT_NEAR(left, 41.1, 0.45);
    EXPECT_NEAR(right, 42.9, 0.45);
}

TEST_F(Simulation, TheFirstInTheWayTakesAPass)
{
    for (const std::string first : {"home2", "away2"}) {
        Begin();
        GiveBall("home1", 42, 30);
        Place(first, 42.5, 33);
        Place("home3", 42, 36);
        Kick<PassBallInput>("home1", 42, 34);
        PlayTurn();
        EXPECT_EQ(Holder(), first);
        EXPECT_EQ(HasShown("scrolling_message_pass_intercepted"), first == "away2");
    }
}

TEST_F(Simulation, AShotPassesATeamMateAndIsStoppedOnlyWhenItIsSlow)
{
    int stoppedNear = 0, stoppedFar = 0;
    for (int seed = 0; seed < 10; ++seed) {
        Begin({.Seed = seed, .HomeStats = 10});
        GiveBall("home1", 42, 25);
        Place("home2", 42, 27);
        Place("away1", 42, 28.2);
        Place("away2", 42, 42);
        Kick<ShootBallInput>("home1", 42, 35);
        PlayTurn();
        EXPECT_NE(Holder(), "home2");
        stoppedNear += Holder() == "away1";
        stoppedFar += Holder() == "away2";
    }
    EXPECT_LE(stoppedNear, 3);
    EXPECT_GE(stoppedFar, 6);
}

TEST_F(Simulation, AKeeperCatchesASlowShotAtHimAndNeverOneBeyondHisReach)
{
    Begin();
    GiveBall("home4", 42, 53);
    Kick<ShootBallInput>("home4", 42, 57);
    PlayTurn();
    EXPECT_EQ(Holder(), "away0");
    EXPECT_TRUE(HasShown("scrolling_text_goalkeeper_save"));
    EXPECT_EQ(DrawsOfTurn(), 1u);

    Begin();
    GiveBall("home4", 44.2, 56);
    Kick<ShootBallInput>("home4", 44.2, 60.5);
    PlayTurn();
    EXPECT_EQ(Game->UserTeam().Goals, 1);
}

TEST_F(Simulation, AKeeperDivesNoDeeperThanHeCanClearTheBallFrom)
{
    Begin({.AwayStats = 10});
    Place("away0", 42, 60.7);
    GiveBall("home4", 46, 59.8);
    Kick<ShootBallInput>("home4", 42.5, 61.6);
    PlayTurn();
    ASSERT_EQ(Holder(), "away0");

    Kick<PassBallInput>("away0", 50, 60);
    PlayTurn();
    EXPECT_EQ(Game->UserTeam().Goals, 0);
}

TEST_F(Simulation, AKeeperWhoIsBeatenDivesOnce)
{
    int goals = 0;
    for (int seed = 0; seed < 16; ++seed) {
        Begin({.Seed = seed, .HomeStats = 10, .AwayStats = 2});
        GiveBall("home4", 43.2, 54);
        Kick<ShootBallInput>("home4", 43.2, 67);
        PlayTurn();
        EXPECT_EQ(std::ranges::count(Texts, "game_precentage_goal_parade"), 1);
        EXPECT_NE(Game->UserTeam().Goals == 1, Holder() == "away0");
        goals += Game->UserTeam().Goals;
    }
    EXPECT_GT(goals, 5);
    EXPECT_LT(goals, 16);
}

TEST_F(Simulation, AKeepersLongKickFliesOverEverybody)
{
    Begin({.HomeStats = 10});
    GiveBall("home0", 42, 20);
    Place("away1", 42, 23);
    Kick<KickoffInput>("home0", 42, 40);
    PlayTurn();

    EXPECT_EQ(Holder(), "");
    EXPECT_EQ(DrawsOfTurn(), 2u);
    EXPECT_TRUE(IsAt(Ball(), 42, 43, 3.5));
    EXPECT_EQ(Game->GetBall()->RootPosition().Height, static_cast<float>(BallOffsetY));
}

TEST_F(Simulation, TheWinnerOfATackleRunsOnAndTheLoserStays)
{
    int won = 0;
    for (int seed = 0; seed < 12; ++seed) {
        Begin({.Seed = seed});
        GiveBall("home1", 42, 30);
        Place("away1", 42, 36);
        Place("home2", 50, 30);
        Run("home1", 42, 35);
        Run("away1", 42, 27);
        Run("home2", 50, 39);
        PlayTurn();

        const bool tacklerWon = Holder() == "away1";
        won += tacklerWon;
        EXPECT_EQ(DrawsOfTurn(), 3u);
        EXPECT_EQ(static_cast<bool>(IsAt(Player("away1").Position(), 42, 27)), tacklerWon);
        EXPECT_EQ(static_cast<bool>(IsAt(Player("home1").Position(), 42, 35)), !tacklerWon);
        EXPECT_TRUE(IsAt(Player("home2").Position(), 50, 39));
        EXPECT_EQ(HasShown("scrolling_message_tackle_lost"), tacklerWon);
    }
    EXPECT_GT(won, 1);
    EXPECT_LT(won, 11);
}

TEST_F(Simulation, TwoDefendersInOneStepMakeOneTackle)
{
    Begin();
    GiveBall("home1", 42, 30);
    Place("away1", 39, 30);
    Place("away2", 45, 30);
    Run("away1", 42, 30);
    Run("away2", 42, 30);
    Game->EndOwnTurn();
    while (!Game->Simulator().ExecutingTackles())
        Game->Update();
    const FixedVector2 bystander = Player("away2").Position();
    while (Game->Simulator().ExecutingTackles()) {
        EXPECT_EQ(Player("away2").Position(), bystander);
        Game->Update();
    }
    PlayUntilPlanning(*Game);

    EXPECT_EQ(DrawsOfTurn(), 3u);
    for (const auto& player : Game->GetFootballers())
        EXPECT_FALSE(player->Transform().ShownStance);
}

TEST_F(Simulation, WhoIsKickingIsNotTackled)
{
    for (const double behind : {1.5, 1.8, 2.1, 2.4}) {
        Begin();
        GiveBall("home1", 42, 30);
        Place("away1", 42, 30 - behind);
        Kick<PassBallInput>("home1", 42, 33.5);
        Run("away1", 42, 29.2);
        PlayTurn();
        EXPECT_FALSE(HasShown("game_percentage_tackle")) << behind;
    }
}

TEST_F(Simulation, TheHolderIsSlowerThanTheOthers)
{
    Begin();
    GiveBall("home1", 42, 30);
    Place("home2", 50, 30);
    Run("home1", 42, 35);
    Run("home2", 50, 35);
    Game->EndOwnTurn();
    for (int step = 0; step < 35; ++step)
        Game->Update();
    EXPECT_GT(Player("home1").Position().Y, 31);
    EXPECT_LT(Player("home1").Position().Y + Fixed(0.3), Player("home2").Position().Y);
}

TEST_F(Simulation, ABallThatRestsInAGoalWithoutCountingGoesToItsKeeper)
{
    Begin();
    Game->ChangeBallPossession(nullptr);
    Run("home1", 34, 28);
    Game->EndOwnTurn();
    Game->SetTurnFlag(TurnFlags::ExecutingGoalkeeperSave); // Meanwhile no goal counts.
    Game->GetBall()->SnapToPosition(test::At(44.4, 62));
    for (int step = 0; step < 5; ++step)
        Game->Update();
    Game->UnsetTurnFlag(TurnFlags::ExecutingGoalkeeperSave);
    PlayUntilPlanning(*Game);
    EXPECT_EQ(Holder(), "away0");
    EXPECT_EQ(Game->UserTeam().Goals, 0);
}

TEST_F(Simulation, AKeeperAlwaysWinsHisTackleAndIsNeverTackled)
{
    Begin({.HomeStats = 10, .AwayStats = 0});
    GiveBall("home4", 42, 56);
    Run("home4", 42, 60);
    PlayTurn();
    EXPECT_EQ(Holder(), "away0");
    EXPECT_EQ(DrawsOfTurn(), 1u);

    Place("home4", 42, 56);
    Run("home4", 42, 60);
    PlayTurn();
    EXPECT_EQ(Holder(), "away0");
    EXPECT_EQ(DrawsOfTurn(), 0u);
}

TEST_F(Simulation, FootballersWhoEndOnEachOtherStepApart)
{
    Begin();
    Place("home4", 42, 40);
    Place("away4", 42.5, 40);
    Place("home5", 50, 40);
    Place("away5", 50, 40);
    PlayTurn();

    EXPECT_TRUE(IsAt(Player("home4").Position(), 42 - 0.765, 40));
    EXPECT_TRUE(IsAt(Player("away4").Position(), 42.5 + 0.765, 40));
    EXPECT_TRUE(IsAt(Player("home5").Position(), 50 - 0.99, 40));
    EXPECT_TRUE(IsAt(Player("away5").Position(), 50 + 0.99, 40));
}

TEST_F(Simulation, ABallThatNobodyFetchesGoesToTheNearerKeeper)
{
    Begin();
    GiveBall("home4", 45, 45);
    Kick<PassBallInput>("home4", 45, 48);
    PlayTurn();
    PlayTurn();
    EXPECT_EQ(Holder(), "");
    PlayTurn();
    EXPECT_EQ(Holder(), "away0");
}

TEST_F(Simulation, ATurnThatNeverRestsIsBrokenOff)
{
    Begin();
    GiveBall("home1", 42, 30);
    Kick<PassBallInput>("home1", 42, 34);
    Game->EndOwnTurn();
    Player("home1").PhysicsModule().Agent().WaitForInteraction(true);
    PlayUntilPlanning(*Game);

    EXPECT_EQ(Game->History().back().Steps, GameSimulator::kMostSteps);
    EXPECT_EQ(Holder(), "home1");
    EXPECT_FALSE(Game->GetBall()->UsingBall);
}

}
}
