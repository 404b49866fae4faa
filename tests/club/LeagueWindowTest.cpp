#include "engine/canvas/Image.h"
#include "feedback/popups/BaseNotification.h"
#include "model/app/Settings.h"
#include "model/club/LeagueRules.h"
#include "model/economy/BalanceRules.h"
#include "support/Visitor.h"
#include "triggers/ActionViewModel.h"

#include <algorithm>

namespace club {
namespace {

class LeagueWindow : public testing::Test {
protected:
    void Open(const std::string& league, int won, int drawn, int lost)
    {
        Visitor.Game.Arrange([=](model::Club& club) {
            club.User->Settings->UsernameValidated = true;
            VOUserLeagueInfo& run = *club.User->LeagueInfo;
            run = {core::MongoId(league), won + drawn + lost, 3 * won + drawn};
            for (const auto& [count, result] : {std::pair{won, "3 : 1"}, {drawn, "2 : 2"}, {lost, "0 : 3"}})
                run.Results.insert(run.Results.end(), static_cast<size_t>(count), result);
        });
        Visitor.Open("LeagueWindow");
    }
    const VOUserLeagueInfo& Run() const { return *Visitor.Game.Club().User->LeagueInfo; }
    int64_t Coins() const { return economy::BalanceOf(Visitor.Game.Club(), economy::Currency::Default); }
    float Filled() const { return Visitor.At("Body/Way/Progress/Fill").Get<engine::Image>()->Filled(); }

    test::Visitor Visitor;
};

TEST_F(LeagueWindow, ShowsHowTheRunStands)
{
    Open("league_12", 6, 3, 1);
    Visitor.Look("league");
    EXPECT_EQ(Visitor.TextAt("Body/Standing/Last/Scores"), "0:3   2:2   2:2   2:2   3:1   ");
    EXPECT_EQ(Visitor.TextAt("Body/Standing/Results/Won/Wins"), "6");
    EXPECT_TRUE(Visitor.At("Body/Way/Goals/Hold/Words/Reached").IsActive());
    EXPECT_FALSE(Visitor.At("Body/Way/Goals/Promotion/Words/Reached").IsActive());
    EXPECT_NEAR(Filled(), 0.30352 + 0.75 * (0.5925 - 0.30352), 1e-4);

    Open("league_15", 4, 0, 0);
    Visitor.Look("league_lowest");
    EXPECT_FALSE(Visitor.At("Body/Way/Goals/Relegation").IsActive());
    EXPECT_NEAR(Filled(), 0.4261 / 2, 1e-4);
    Visitor.Click("Body/Standing/Play");
    EXPECT_EQ(Visitor.Window(), "MatchmakingWindow");
}

TEST_F(LeagueWindow, EscapeLeadsBack)
{
    Open("league_15", 0, 0, 0);
    Visitor.Hand.Press(engine::Key::Back);
    Visitor.Wait(0.6);
    EXPECT_EQ(Visitor.Window(), "MainWindow");
}

TEST_F(LeagueWindow, WhoeverChoosesNoNameIsLedBack)
{
    Visitor.Open("LeagueWindow");
    ASSERT_EQ(Visitor.PopupType(), "ChangeUserNameNotification");
    Visitor.Hand.Press(engine::Key::Back);
    Visitor.Wait(1);
    EXPECT_EQ(Visitor.Window(), "MainWindow");

    Visitor.Open("LeagueWindow");
    Visitor.Type("Harbour Rovers");
    Visitor.ClickWhenShown("Confirm");
    Visitor.Wait(1);
    EXPECT_EQ(Visitor.Window(), "LeagueWindow");
}

TEST_F(LeagueWindow, TheTopLeaguePraisesTheSeasonAndAnnouncesNoPromotion)
{
    Open("league_1", 8, 1, 6);
    Visitor.Look("league_top");
    EXPECT_EQ(Visitor.Popup()->GetData()->Title, "A great season!");
    EXPECT_EQ(Visitor.Find("Message")->Get<engine::Label>()->Text(),
        "There is nothing above League 1. Your club stays at the top.");
    Visitor.Hand.Press(engine::Key::Return);
    Visitor.Wait(0.6);
    EXPECT_EQ(Run().CurrentLeague.Value(), "league_1");
    EXPECT_EQ(Coins(), 1000 + 15 * (50 + 100 + 200));
}

TEST_F(LeagueWindow, EveryDecidedRunEndsWhenItsPopupClosesAndPaysOnce)
{
    const struct {
        const char* Name;
        int Won, Lost;
        const char* NextLeague;
        int Coins;
    } cases[] = {
        {"champion", 12, 0, "league_13", 700},
        {"promoted", 9, 6, "league_13", 700},
        {"stayed", 5, 10, "league_14", 300},
        {"relegated", 1, 14, "league_15", 100},
    };
    for (const auto& one : cases) {
        SCOPED_TRACE(one.Name);
        const int64_t before = Coins();
        Open("league_14", one.Won, 0, one.Lost);
        Visitor.Open("LeagueWindow"); // A second refresh must not pay a second time.
        Visitor.Look(std::string("league_") + one.Name);
        std::vector<std::string> amounts;
        for (const auto* const card : Visitor.Popup()->GetObject().GetAllBelow<triggers::ActionViewModel>())
            amounts.push_back(card->GetObject().GetBelow<engine::Label>()->Text());
        EXPECT_EQ(std::ranges::count(amounts, std::to_string(one.Coins)), 1); // All coins stand on one card.
        int presses = 0;
        for (; Visitor.Popup() && presses < 5; ++presses) {
            Visitor.Hand.Press(engine::Key::Return);
            Visitor.Wait(0.6);
            if (Visitor.Popup())
                Visitor.Look(std::string("league_next_") + one.Name);
        }
        EXPECT_EQ(presses, one.Won == 12 ? 1 : 2);
        EXPECT_EQ(Run().CurrentLeague.Value(), one.NextLeague);
        EXPECT_EQ(Visitor.TextAt("Body/Standing/Games/Words/Played"), "0/15");
        EXPECT_EQ(Coins(), before + one.Coins);
    }
    Visitor.Game.ExpectSameOnServer();
}

}
}
