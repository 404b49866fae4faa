#include "match/opponent/GameKI.h"

#include "devtools/matches/MatchSeries.h"
#include "devtools/matches/SampleMatch.h"
#include "match/EmptyStadium.h"
#include "match/actions/BallInput.h"
#include "match/opponent/OpponentSearches.h"
#include "match/pieces/BallBehaviourModule.h"
#include "match/pieces/PlayerDataProvider.h"
#include "support/Program.h"

#include <gtest/gtest.h>

namespace match {
namespace {

// A match in its first turn. The field players wait in two rows on the touch line, out of everybody's way.
class Computer : public testing::Test {
protected:
    Computer()
    {
        PlayUntilPlanning(*game);
        game->ChangeBallPossession(nullptr);
        for (int number = 1; number <= 5; ++number) {
            Put("home" + std::to_string(number), {28, 50 + number});
            Put("away" + std::to_string(number), {55, 50 + number});
        }
    }

    BasePlayerDataProvider& Player(const std::string& id) const { return *game->GetPlayer(id); }
    void Put(const std::string& id, FixedVector2 place) const { Player(id).Transform().SetPosition(place); }
    Actions Plan() { return computer.CreateOpponentActions(*game, game->OpponentTeam()); }

    // Returns the footballer and the kinds of steps of the plan's last entry.
    std::string LastEntry()
    {
        const Actions steps = StepsOf(Plan().back());
        std::string text = PlayerOf(steps.front()).Id().Value();
        for (const engine::Ref<GameInput>& step : steps)
            text += " " + std::string(step->Type());
        return text;
    }

    static FixedVector2 TargetOf(const engine::Ref<GameInput>& run)
    {
        return engine::RefCast<PlayerMoveInput>(run)->Target;
    }

    test::LogWatch log;
    EmptyStadium stadium;
    engine::Ref<Game> game = stadium.NewGame(devtools::SampleRecord({.Seed = 1}), "home");
    GameKI computer{10, 1};
};

TEST_F(Computer, OnlyThoseWhoWillStandInTheWayAreInBetween)
{
    Put("home1", {40, 30});
    Put("home2", {Fixed(40.7), 35});
    Put("home3", {41, 35}); // beside the way
    Put("home4", {40, 24}); // behind its start
    Put("home5", {40, 41}); // beyond its end
    const Actions none;
    engine::FixedRandom random(1);
    const OpponentSearches search(*game, game->OpponentTeam(), none, random, 0);
    EXPECT_EQ(search.GetOpponentsInBetween({40, 25}, {40, 40}), 2);

    const auto run = engine::MakeRef<PlayerMoveInput>(Player("home5"));
    run->SetMove({40, 41}, {40, 39});
    Player("home5").SetInput(run);
    EXPECT_EQ(search.GetOpponentsInBetween({40, 25}, {40, 40}), 3);
}

TEST_F(Computer, TheCarrierComesLastAndShootsPassesOrDribbles)
{
    game->ChangeBallPossession(&Player("away1"));
    Put("away1", {42, 24});
    EXPECT_EQ(LastEntry(), "away1 ShootBallInput");
    Put("away1", {42, 50});
    EXPECT_EQ(LastEntry(), "away1 PlayerMoveInput");
    Put("away1", {42, 34});
    Put("away3", {41, 27});
    EXPECT_EQ(LastEntry(), "away1 PassBallInput PlayerMoveInput");
    Put("away1", {42, 47});
    EXPECT_EQ(LastEntry(), "away1 PlayerMoveInput PassBallInput");
}

TEST_F(Computer, TheKeeperPassesToTheNearAndKicksLongToTheFar)
{
    game->ChangeBallPossession(&Player("away0"));
    for (int number = 1; number <= 5; ++number)
        Put("away" + std::to_string(number), {30 + number, 25});
    EXPECT_EQ(Plan().size(), 5u);
    Put("away1", {42, 41});
    EXPECT_EQ(LastEntry(), "away0 KickoffInput");
    Put("away1", {42, 53});
    EXPECT_EQ(LastEntry(), "away0 PassBallInput");
}

TEST_F(Computer, TheNearestFetchesALooseBallAndRunsIntoAPlannedPass)
{
    game->GetBall()->SnapToPosition({40, 40});
    Put("away2", {42, 41});
    EXPECT_EQ(TargetOf(Plan()[2]), (FixedVector2{40, 40}));

    Put("home1", {40, 38});
    game->ChangeBallPossession(&Player("home1"));
    const auto pass = engine::MakeRef<PassBallInput>(Player("home1"));
    pass->SetMove({40, 41});
    Player("home1").SetInput(pass);
    const FixedVector2 target = TargetOf(Plan()[2]);
    EXPECT_EQ(target.X, 40);
    EXPECT_NEAR(static_cast<double>(target.Y), 41, 1.5);
}

TEST_F(Computer, EvenTheWeakestGoesForAHolderWhoStandsForASecondTurn)
{
    computer = GameKI(0, 1);
    Put("home1", {40, 38});
    Put("away2", {42, 41});
    game->ChangeBallPossession(&Player("home1"));
    EXPECT_NE(TargetOf(Plan()[2]), Player("home1").Position());
    EXPECT_EQ(TargetOf(Plan()[2]), Player("home1").Position());
    Put("home1", {40, 39});
    EXPECT_NE(TargetOf(Plan()[2]), Player("home1").Position());
}

TEST_F(Computer, TheHarderItIsTheMoreOftenItMeetsTheRunThatItHasRead)
{
    Put("home1", {40, 38});
    Put("away2", {44, 40});
    game->ChangeBallPossession(&Player("home1"));
    const auto run = engine::MakeRef<PlayerMoveInput>(Player("home1"));
    run->SetMove({40, 38}, {40, 43});
    Player("home1").SetInput(run);
    const auto meetings = [&](int difficulty) {
        int count = 0;
        for (uint32_t seed = 0; seed < 40; ++seed) {
            const Actions plan = GameKI(difficulty, seed).CreateOpponentActions(*game, game->OpponentTeam());
            count += Distance(TargetOf(plan[2]), run->Target) <= Fixed(1.25);
        }
        return count;
    };
    EXPECT_EQ(meetings(0), 0);
    EXPECT_NEAR(meetings(5), 7, 6);
    EXPECT_GT(meetings(9), 30);
}

TEST(ComputerMatches, EndByTheRulesAndFavourTheStronger)
{
    test::LogWatch log;
    EmptyStadium stadium;
    const devtools::SeriesFigures figures =
        devtools::PlaySeries(stadium, {"", "duell_0", {9, 9}, {0, 0}}, 10);
    EXPECT_GE(figures.Won, 8);
    EXPECT_GT(figures.Deeds.at(Deed::PassCompleted), 10);
    EXPECT_LE(figures.LongestLull, 6);
    EXPECT_TRUE(log.Entries().empty()) << log.Entries().front().Text;
}

}
}
