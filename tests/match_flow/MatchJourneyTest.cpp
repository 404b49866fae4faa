#include "club/LeagueManager.h"
#include "core/Logger.h"
#include "engine/canvas/Label.h"
#include "match/Game.h"
#include "match_flow/GameRewardManager.h"
#include "match_flow/GameRewardWindow.h"
#include "match_flow/MatchManager.h"
#include "match_flow/OpponentSearch.h"
#include "model/app/AccountChanges.h"
#include "model/app/StatisticRules.h"
#include "model/triggers/RewardActions.h"
#include "net/Changes.h"
#include "support/Clubs.h"
#include "support/Player.h"

#include <fmt/format.h>

namespace match_flow {
namespace {

using economy::Currency;
using test::Footballer;

class MatchJourney : public testing::Test, public test::LocalGame {
protected:
    MatchJourney() { You.WaitFor("MainWindow"); }

    void TakeAName() { Get<net::IChanges>()->Make(app::SetLoginPasswordCommand{.Login = "Jim"}); }

    // Answers whatever is told or celebrated, the way somebody in a hurry does.
    void DismissPopups()
    {
        for (Frames(5, 0.1); !You.Popup().empty(); Frames(5, 0.1))
            You.Hand.Press(engine::Key::Back);
    }

    std::string TextOf(const std::string& label) const
    {
        return engine::Handle(You.Find(label))->Get<engine::Label>()->Text();
    }

    engine::Subscription Logging = core::WriteLogToConsole(); // so that a listener that throws fails the test
    test::Player You{*this};
};

TEST_F(MatchJourney, ANewClubNamesItselfAndPlaysTenDuelsFromTheMainWindow)
{
    for (int played = 1; played <= 10; ++played) {
        SCOPED_TRACE(played);
        DismissPopups();
        You.Click("Play");
        if (played == 1) {
            You.Click("Confirm");
            You.Hand.Press(engine::Key::Back);
            You.Click("Input");
            EXPECT_EQ(You.Popup(), "ChangeUserNameNotification") << "there is no way past it without a name";
            You.Type(" Harbour Rovers ");
            You.Click("Confirm");
            You.WaitUntil([&] { return You.Popup() == "StandardNotification"; });
            DismissPopups();
        }
        You.Click("Start");
        if (Frames(2); You.Popup() == "RefillStaminaNotification")
            You.Click(played < 10 ? "Primary" : "Standard"); // drinks as long as they last, then gems
        You.WaitFor("MatchmakingWindow");
        DismissPopups();
        const int xp = Footballer(Club(), 0).Xp;
        You.PlayMatch();
        You.Click("Hurry");
        You.WaitUntil([&] { return You.Find("Continue"); });

        const VOGameReward& result = *Club().Results.back();
        EXPECT_EQ(TextOf("Score"), fmt::format("{} - {}", result.ScoredGoals, result.OpponentGoals));
        EXPECT_TRUE(You.Find("Players"));
        You.Click("Continue");
        You.WaitFor("MainWindow");

        const VOElo record = RatingOf(Club(), "duell_0");
        EXPECT_EQ(record.MatchesTotal, played);
        EXPECT_EQ(app::GetStatValue(Club(), "duell_0_default_gained"), 20 * played + 80 * record.MatchesWon);
        EXPECT_EQ(Footballer(Club(), 0).MatchesPlayed, played);
        EXPECT_GE(Footballer(Club(), 0).Xp, xp + 25);
        ExpectSameOnServer();
    }
    EXPECT_EQ(Club().User->Username, "Harbour Rovers");
}

TEST_F(MatchJourney, ATrainingCostsAndGivesNothing)
{
    DismissPopups();
    You.Click("Training");
    You.PlayMatch();
    You.Click("Continue");
    You.WaitFor("MainWindow");
    EXPECT_EQ(Footballer(Club(), 0).MatchesPlayed, 0);
    EXPECT_TRUE(Club().Results.empty());
    ExpectSameOnServer();
}

TEST_F(MatchJourney, NoMatchFollowsACancelledSearchOrAStakeThatIsTooHigh)
{
    TakeAName();
    DismissPopups();
    You.Click("Play");
    You.Click("Start");
    You.Click("Abort");
    Frames(100, 0.1);
    EXPECT_EQ(You.Window(), "MainWindow");

    You.Click("Play");
    You.WaitFor("MatchSelectionWindow");
    Frames(5, 0.1);
    You.Hand.Click(*You.Find("Cards")->Children().back()->FindChild("Body/Start"));
    Frames(5, 0.1);
    EXPECT_NE(You.Popup(), "");
    EXPECT_EQ(You.Window(), "MatchSelectionWindow");
    EXPECT_FALSE(Get<IGameManager>()->GetCurrentGame());
}

TEST_F(MatchJourney, AResultThatIsNotPaidDoesNotTrapThePlayerAndIsPaidLater)
{
    TakeAName();
    DismissPopups();
    Get<IMatchManager>()->SearchMatch(Get<IMatchManager>()->Templates().at(1));
    Arrange([](model::Club& club) { economy::ChangeBalance(club, Currency::Default, -1'000'000); });
    You.PlayMatch();
    You.Click("Continue");
    You.WaitFor("MainWindow");
    EXPECT_EQ(RatingOf(Club(), "duell_100").MatchesTotal, 0);

    Arrange([](model::Club& club) { economy::ChangeBalance(club, Currency::Default, 100); });
    Get<IGameRewardManager>()->CheckGameResults();
    Get<IGameRewardManager>()->CheckGameResults();
    RunUntil([&] { return RatingOf(Club(), "duell_100").MatchesTotal > 0; });
    ExpectSameOnServer();
    EXPECT_EQ(RatingOf(Club(), "duell_100").MatchesTotal, 1);
}

// Report, fetch and collection each leave the game, reach the server and are answered.
TEST(MatchRewards, ComeExactlyOnceWheneverTheGameIsKilledAfterTheWhistle)
{
    for (int won = 0; won <= 20; ++won) {
        SCOPED_TRACE(won);
        test::LocalGame game;
        game.RunUntil([&] { return RatingOf(game.Club(), "duell_0").MatchesWon >= won; });
        game.ExpectSameOnServer();
        ASSERT_EQ(app::GetStatValue(game.Club(), "duell_0_default_gained"), 100 * won);
        ASSERT_EQ(Footballer(game.Club(), 0).MatchesPlayed, won);

        int steps = 0;
        const engine::Subscription counting = net::OnCallStep().Subscribe([&](net::CallStep step, auto&) {
            steps += step == net::CallStep::RequestCreated || step == net::CallStep::Answered;
        });
        game.Get<IGameRewardManager>()->Report(test::ReportOf(game.Club(), "duell_0", 2, 0));
        game.RunUntil([&] { return steps >= won % 7; });
        game.Frames(won / 7, 0.0001);
    }
}

TEST(OpponentSearch, TheComputerStepsInLaterEachTimeAndNeverBeyondTheCap)
{
    model::Club club = test::NewClub();
    const auto templates = engine::MakeRef<model::Templates>(*club.Templates);
    club.Templates = templates;
    templates->Constants["matchmaking_cycle_wait_time"] = 2;
    const auto cycles = [&](const char* kind) {
        OpponentSearch search(core::FindById(templates->Games, kind));
        int cycle = 0;
        while (cycle < 100 && !search.Advance(club, 5))
            ++cycle;
        return cycle;
    };
    EXPECT_EQ(cycles("duell_0"), 4);
    EXPECT_EQ(cycles("league_15"), 6);
    app::SetStat(club, "offline_games_for_mm_daily", 2);
    EXPECT_EQ(cycles("duell_0"), 6);
    app::SetStat(club, "offline_games_daily", templates->Constant("offline_ranked_games_cap"));
    EXPECT_EQ(cycles("duell_0"), 100);
}

TEST(CombineRewards, SumsWhatIsAlikeAndLeavesTheTemplatesAlone)
{
    const auto rewards = engine::FromJson<triggers::Actions>(R"([
        {"type": "GrantBalanceAction", "amount": 20, "currency": "Default"},
        {"type": "GrantXpAction", "amount": 2},
        {"type": "GrantBalanceAction", "amount": 1, "currency": "Premium"},
        {"type": "GrantBalanceAction", "amount": 80, "currency": "Default"}])");
    std::vector<int> amounts;
    for (const auto& reward : CombineRewards(rewards))
        amounts.push_back(reward->Amount);
    EXPECT_EQ(amounts, (std::vector{100, 2, 1}));
    EXPECT_EQ(engine::RefCast<triggers::GrantBalanceAction>(rewards[0])->Amount, 20);
}

}
}
