#include "app/account/UserManager.h"
#include "club/LeagueManager.h"
#include "core/ApplicationMessages.h"
#include "core/Localization.h"
#include "economy/Bank.h"
#include "engine/canvas/Canvas.h"
#include "engine/canvas/Label.h"
#include "engine/canvas/Pointers.h"
#include "feedback/effects/EffectsHelper.h"
#include "feedback/popups/PopupMessages.h"
#include "match/Game.h"
#include "match_flow/MatchManager.h"
#include "match_flow/result/GameRewardManager.h"
#include "match_flow/result/GameRewardWindow.h"
#include "model/app/AccountChanges.h"
#include "model/app/LevelChanges.h"
#include "model/app/StatisticRules.h"
#include "model/triggers/RewardActions.h"
#include "net/Changes.h"
#include "support/Clubs.h"
#include "support/Visitor.h"

#include <fmt/format.h>

namespace match_flow {
namespace {

using economy::Currency;
using test::Footballer;

class MatchJourney : public testing::Test, public test::Visitor {
protected:
    const model::Club& Club() const { return Game.Club(); }

    void TakeAName() { Game.Get<net::IChanges>()->Make(app::SetLoginPasswordCommand{.Login = "Jim"}); }

    void TellDuringMatch()
    {
        Game.Get<core::IMessageBus>()->Publish(
            feedback::ShowTextMessage(&Game, "Gone", "Gone", "", feedback::PopupFlag::ShowDuringMatch));
    }

    // Answers whatever is told or celebrated, the way somebody in a hurry does.
    void DismissPopups()
    {
        for (Game.Frames(5, 0.1); !PopupType().empty(); Game.Frames(5, 0.1))
            Hand.Press(engine::Key::Back);
    }

    void SearchDuel()
    {
        TakeAName();
        DismissPopups();
        Game.Get<IMatchManager>()->SearchMatch(Game.Get<IMatchManager>()->Templates().at(0));
    }

    // For matches whose experience must not bring the next level.
    void ReachLevelTwo()
    {
        Game.Arrange([](model::Club& club) {
            app::GrantXp(club, static_cast<int>(app::GetLevelTemplateByLevel(club, 2)->NeededXp));
        });
        DismissPopups();
        ASSERT_EQ(Club().User->CurrentLevel, 2);
    }
};

TEST_F(MatchJourney, ANewClubNamesItselfAndPlaysTenDuelsFromTheMainWindow)
{
    for (int played = 1; played <= 10; ++played) {
        SCOPED_TRACE(played);
        DismissPopups();
        ClickWhenShown("Play");
        if (played == 1) {
            ClickWhenShown("Confirm");
            Hand.Press(engine::Key::Back);
            ClickWhenShown("Input");
            EXPECT_EQ(PopupType(), "ChangeUserNameNotification") << "there is no way past it without a name";
            Type(" Harbour Rovers ");
            ClickWhenShown("Confirm");
            WaitUntil([&] { return PopupType() == "StandardNotification"; });
            DismissPopups();
        }
        ClickWhenShown("Start");
        if (Game.Frames(2); PopupType() == "RefillStaminaNotification")
            ClickWhenShown(played < 10 ? "Primary" : "Standard"); // drinks as long as they last, then gems
        WaitFor("MatchmakingWindow");
        DismissPopups();
        const int xp = Footballer(Club(), 0).Xp;
        PlayMatch();
        ClickWhenShown("Hurry");
        WaitUntil([&] { return Find("Continue"); });

        const VOGameReward& result = *Club().Results.back();
        EXPECT_EQ(TextAt("Stage/Score"), fmt::format("{} - {}", result.ScoredGoals, result.OpponentGoals));
        EXPECT_TRUE(Find("Players"));
        ClickWhenShown("Continue");
        WaitFor("MainWindow");

        const VOElo record = RatingOf(Club(), "duell_0");
        EXPECT_EQ(record.MatchesTotal, played);
        EXPECT_EQ(app::GetStatValue(Club(), "duell_0_default_gained"), 20 * played + 80 * record.MatchesWon);
        EXPECT_EQ(Footballer(Club(), 0).MatchesPlayed, played);
        EXPECT_GE(Footballer(Club(), 0).Xp, xp + 25);
        Game.ExpectSameOnServer();
    }
    EXPECT_EQ(Club().User->Username, "Harbour Rovers");
}

TEST_F(MatchJourney, ATrainingCostsAndGivesNothing)
{
    DismissPopups();
    ClickWhenShown("Training");
    PlayMatch();
    WaitUntil([&] { return Find("Continue"); });
    EXPECT_EQ(Hand.Marked(), Find("Continue")) << "Return leaves, though nobody has used the keys.";
    Hand.Down({5, 5});
    Hand.Up();
    Hand.Wait(0.1);
    EXPECT_EQ(Hand.Marked(), Find("Continue")) << "He has clicked beside it.";
    ClickWhenShown("Chat");
    WaitUntil([&] { return Find("Emotes"); });
    Hand.Press(engine::Key::Back);
    EXPECT_FALSE(Find("Emotes"));
    ClickWhenShown("Continue");
    WaitFor("MainWindow");
    EXPECT_EQ(Footballer(Club(), 0).MatchesPlayed, 0);
    EXPECT_TRUE(Club().Results.empty());
    Game.ExpectSameOnServer();
}

TEST_F(MatchJourney, ReturnClosesAPopupOverTheResultAndThenTheResult)
{
    DismissPopups();
    ClickWhenShown("Training");
    PlayMatch();
    TellDuringMatch();
    Wait(10);
    ASSERT_TRUE(Popup());
    Hand.Press(engine::Key::Return);
    Wait(1);
    EXPECT_FALSE(Popup());
    EXPECT_EQ(Window(), "GameRewardWindow");

    TellDuringMatch();
    Wait(1);
    Answer(0);
    EXPECT_FALSE(Popup());
    Hand.Press(engine::Key::Return);
    WaitFor("MainWindow");
}

TEST_F(MatchJourney, NoMenuCanBeOpenedWhileThePitchFadesIn)
{
    const engine::Object& sidebar = *Game.Runtime.FindObject("Sidebar");
    DismissPopups();
    ClickWhenShown("Training");
    WaitUntil([&] { return Window().empty(); });
    EXPECT_FALSE(sidebar.IsActive());
    PlayMatch();
    ClickWhenShown("Continue");
    WaitFor("MainWindow");
    EXPECT_TRUE(sidebar.IsActive());
}

TEST_F(MatchJourney, ALeagueMatchLeadsBackToTheLeague)
{
    TakeAName();
    ReachLevelTwo();
    Game.Get<club::ILeagueManager>()->SearchMatch();
    PlayMatch();
    ClickWhenShown("Continue");
    WaitFor("LeagueWindow");
    EXPECT_EQ(Club().User->LeagueInfo->PlayedGames, 1);

    DismissPopups();
    Game.Arrange([](model::Club& club) { club.User->LeagueInfo->PlayedGames = 14; });
    Game.Get<IGameRewardManager>()->Report(test::ReportOf(Club(), "league_15", 0, 1));
    WaitUntil([&] { return PopupType() == "LeagueResultNotification"; }); // A late result ends the run too.
    Game.ExpectSameOnServer();
}

TEST_F(MatchJourney, NoMatchFollowsACancelledSearchOrAStakeThatIsTooHigh)
{
    TakeAName();
    DismissPopups();
    ClickWhenShown("Play");
    ClickWhenShown("Start");
    ClickWhenShown("Abort");
    Game.Frames(100, 0.1);
    EXPECT_EQ(Window(), "MainWindow");

    ClickWhenShown("Play");
    WaitFor("MatchSelectionWindow");
    Game.Frames(5, 0.1);
    Hand.Click(*Find("Cards")->Children().back()->FindChild("Body/Start"));
    Game.Frames(5, 0.1);
    EXPECT_NE(PopupType(), "");
    EXPECT_EQ(Window(), "MatchSelectionWindow");
    EXPECT_FALSE(Game.Get<IGameManager>()->GetCurrentGame());
}

TEST_F(MatchJourney, AStakeInTwoCurrenciesIsShownEverywhereAndPaidInBoth)
{
    const std::string both = R"(<sprite name="currency_default"> 100 <sprite name="currency_premium"> 3)";
    TakeAName();
    ReachLevelTwo();
    const auto dear = engine::FromJson<engine::Ref<VOGameTemplate>>(
        R"({"type": "QuickMatch", "price": {"type": "Composite", "prices": [
            {"type": "Balance", "price": 100, "currency": "Default"},
            {"type": "Balance", "price": 3, "currency": "Premium"}]}})");
    Game.Arrange([dear](model::Club& club) {
        const auto duel = core::FindById(club.Templates->Games, "duell_100");
        duel->Price = dear->Price;
        duel->WinRewards.clear();
        duel->ParticipationRewards.clear();
    });
    const int64_t coins = economy::BalanceOf(Club(), Currency::Default);
    const int64_t gems = economy::BalanceOf(Club(), Currency::Premium);

    Open("MatchSelectionWindow");
    Wait(1);
    Look("stake_selection");
    EXPECT_EQ(TextAt("Body/Cards/#1/Body/Start/Text"), "Play for " + both);
    Game.Get<IMatchManager>()->SearchMatch(Game.Get<IMatchManager>()->Templates().at(1));
    WaitFor("MatchmakingWindow");
    Wait(1);
    Look("stake_search");
    EXPECT_EQ(TextAt("OwnStake/#1/Amount") + " " + TextAt("OwnStake/#2/Amount"), "100 3");
    WaitUntil([&] { return Window().empty(); });
    Wait(3);
    Look("stake_match");
    const engine::Object& aim = *Game.Runtime.FindObject("Aim");
    EXPECT_EQ(aim.FindChild("Price")->Get<engine::Label>()->Text(), "Stake " + both);
    PlayMatch();
    ClickWhenShown("Hurry");
    WaitUntil([&] { return Find("Continue"); });
    Wait(1);
    Look("stake_result");
    EXPECT_EQ(TextAt("Stage/Stake"), "Stake paid: " + both);
    EXPECT_EQ(economy::BalanceOf(Club(), Currency::Default), coins - 100);
    EXPECT_EQ(economy::BalanceOf(Club(), Currency::Premium), gems - 3);
    Game.ExpectSameOnServer();
}

TEST_F(MatchJourney, AResultThatIsNotPaidDoesNotTrapThePlayerAndIsPaidLater)
{
    TakeAName();
    DismissPopups();
    Game.Get<IMatchManager>()->SearchMatch(Game.Get<IMatchManager>()->Templates().at(1));
    Game.Arrange([](model::Club& club) { economy::ChangeBalance(club, Currency::Default, -1'000'000); });
    PlayMatch();
    ClickWhenShown("Continue");
    WaitFor("MainWindow");
    EXPECT_EQ(RatingOf(Club(), "duell_100").MatchesTotal, 0);

    Game.Arrange([](model::Club& club) { economy::ChangeBalance(club, Currency::Default, 100); });
    Game.Get<IGameRewardManager>()->CheckGameResults();
    Game.Get<IGameRewardManager>()->CheckGameResults();
    Game.RunUntil([&] { return RatingOf(Club(), "duell_100").MatchesTotal > 0; });
    Game.ExpectSameOnServer();
    EXPECT_EQ(RatingOf(Club(), "duell_100").MatchesTotal, 1);
}

TEST_F(MatchJourney, ARewardThatTheServerFindsUnpaidKeepsWaitingThereAndIsNotTakenTwiceHere)
{
    ReachLevelTwo();
    Game.Arrange([](model::Club& club) {
        if (club.IsRepeating)
            economy::ChangeBalance(club, Currency::Default, -1'000'000);
    });
    const auto rewards = Game.Get<IGameRewardManager>();
    rewards->Report(test::ReportOf(Club(), "duell_100", 2, 0));
    WaitUntil([&] { return RatingOf(Club(), "duell_100").MatchesTotal > 0; });

    size_t waiting = 0;
    rewards->CheckGameResults();
    Game.Get<GameService>()->getPendingGameResults.Call([&](auto& results) { waiting = results.size(); }, {});
    Game.RunUntil([&] { return waiting == 1; });
    EXPECT_EQ(RatingOf(Club(), "duell_100").MatchesTotal, 1);
}

TEST_F(MatchJourney, AnOnlineResultThatIsCollectedDuringTheTickOfANewDayLeavesNoCounterBelowZero)
{
    VOGameReward online = test::ReportOf(Club(), "duell_100", 2, 0).Result();
    online.IsOfflineGame = false;
    Game.Arrange([online](model::Club& club) {
        KeepResult(club, engine::MakeRef<VOGameReward>(online));
        app::SetStat(club, "offline_games_daily", 1);
        app::SetStat(club, "offline_games_for_mm_daily", 3);
    });
    Game.Clock.SetUnixSeconds(Game.Clock.UnixMilliseconds() / 1000 + 24 * 60 * 60);
    core::EpochTime::UpdateNow();
    Game.Get<core::IMessageBus>()->Publish(core::GameResumedMessage{&Game});
    Game.Frames(1);
    Game.Get<GameService>()->getPendingGameResults.OnComplete({engine::MakeRef<VOGameReward>(online)});
    Game.RunUntil([&] { return RatingOf(Club(), "duell_100").MatchesTotal > 0; });
    EXPECT_EQ(app::GetStatValue(Club(), "offline_games_daily"), 0);
    EXPECT_EQ(app::GetStatValue(Club(), "offline_games_for_mm_daily"), 0);
    Game.ExpectSameOnServer();
}

TEST_F(MatchJourney, AResultWhoseKindOfMatchNoLongerExistsIsAnnouncedOnceAndGrantsNothing)
{
    int announced = 0;
    const auto listening =
        Game.Get<core::IMessageBus>()->Subscribe<GameRewardsGrantedMessage>([&](auto& message) {
            announced += message.Reward->GameTemplateId == "gone" && message.GrantedRewards.empty();
        });
    const auto result = engine::MakeRef<VOGameReward>(test::ReportOf(Club(), "gone", 2, 0).Result());
    for (int reply = 0; reply < 2; ++reply)
        Game.Get<GameService>()->getPendingGameResults.OnComplete({result});
    Game.Frames(1);
    EXPECT_EQ(announced, 1);
    Game.ExpectSameOnServer();
}

TEST_F(MatchJourney, AnIconFliesForEachUnitOfARewardButNeverMoreThanFifteen)
{
    int expected = 0, flown = 0;
    const auto bus = Game.Get<core::IMessageBus>();
    const auto granting = bus->Subscribe<GameRewardsGrantedMessage>([&](auto& message) {
        for (const auto& reward : CombineRewards(message.GrantedRewards))
            expected += std::min(reward->Amount, 15);
    });
    SearchDuel();
    PlayMatch();
    const auto flying = bus->Subscribe<feedback::EffectMessage>(
        [&](auto& message) { flown += engine::RefCast<feedback::CollectEffect>(message.Effect) != nullptr; });
    TellDuringMatch();
    Wait(15);
    EXPECT_EQ(flown, 0) << "It would cover the popup's words.";
    Hand.Press(engine::Key::Return);
    Wait(1);
    const auto orderOf = [&](const char* name) {
        return Game.Runtime.FindObject(name)->Get<engine::Canvas>()->Order.value();
    };
    EXPECT_GT(orderOf("Balance"), orderOf("Windows")) << "The coins fly to it.";
    WaitUntil([&] { return Find("Continue"); });
    EXPECT_GT(expected, 15) << "Everybody gets 20 coins and some experience.";
    EXPECT_EQ(flown, expected);
}

TEST_F(MatchJourney, TheResultIsStillThereAfterAVisitToAnotherWindow)
{
    SearchDuel();
    PlayMatch();
    WaitUntil([&] { return Find("Continue"); });
    economy::OpenPaymentWindow(*Game.Get<core::IMessageBus>());
    DismissPopups();
    EXPECT_NE(Window(), "GameRewardWindow");
    Hand.Press(engine::Key::Back);
    Wait(0.6);
    EXPECT_EQ(Window(), "GameRewardWindow");
    EXPECT_TRUE(Find("Continue") && Find("Players"));
}

TEST_F(MatchJourney, WhatIsStillLockedSaysSoBesideTheResult)
{
    SearchDuel();
    PlayMatch();
    WaitUntil([&] { return Find("Continue"); });
    Wait(1);
    Hand.Click(*Game.Runtime.Root().FindChild("Start/UI/Balance/Purse/Coins"));
    Wait(0.6);
    ASSERT_TRUE(Popup());
    Hand.Press(engine::Key::Return);
    Wait(0.6);
    EXPECT_EQ(Window(), "GameRewardWindow");
    ClickWhenShown("Continue");
    WaitFor("MainWindow");
}

TEST_F(MatchJourney, WhoLooksAtHisGemsAsSoonAsHeCanStillLeavesTheResult)
{
    SearchDuel();
    PlayMatch();
    TellDuringMatch();
    Wait(1);
    Hand.Press(engine::Key::Return);
    const auto gems = [&] { return Game.Runtime.Root().FindChild("Start/UI/Balance/Purse/Gems"); };
    WaitUntil([&] { return gems() && engine::Pointers::Current().CanBeHit(*gems()); });
    Hand.Click(*gems());
    Wait(0.6);
    EXPECT_NE(Window(), "GameRewardWindow");
    Hand.Press(engine::Key::Back);
    ClickWhenShown("Continue");
    WaitFor("MainWindow");
}

TEST_F(MatchJourney, ACancelBeforeTheSearchIsShownLeavesNoSearchWithoutEnd)
{
    SearchDuel();
    Game.Frames(1);
    Hand.Click(At("Abort"));
    WaitUntil([&] { return static_cast<bool>(Game.Get<IGameManager>()->GetCurrentGame()); });
}

TEST_F(MatchJourney, ADoubleClickOnADuelDoesNotCancelItsSearch)
{
    TakeAName();
    DismissPopups();
    ClickWhenShown("Play");
    WaitFor("MatchSelectionWindow");
    Wait(0.6);
    Hand.DoubleClick(
        Hand.MiddleOf(At("Body/Cards/#1/Body/Start")) + glm::vec2(60, 0)); // "Cancel" comes there.
    Wait(0.6);
    EXPECT_EQ(Window(), "MatchmakingWindow");
}

TEST_F(MatchJourney, ASearchEndsBehindAnotherWindowAndBeginsAnewOnTheWayBack)
{
    SearchDuel();
    economy::OpenPaymentWindow(*Game.Get<core::IMessageBus>());
    Wait(10);
    EXPECT_FALSE(Game.Get<IGameManager>()->GetCurrentGame());
    Hand.Press(engine::Key::Back);
    WaitFor("MatchmakingWindow");
    WaitUntil([&] { return Window() != "MatchmakingWindow"; });
    EXPECT_TRUE(Game.Get<IGameManager>()->GetCurrentGame()->IsStarted());
}

TEST_F(MatchJourney, AReportThatTheRulesRefuseStillLeadsOffThePitch)
{
    TakeAName();
    DismissPopups();
    Game.Get<club::ILeagueManager>()->SearchMatch();
    Game.Arrange([](model::Club& club) { club.User->LeagueInfo->CurrentLeague = "league_14"; });
    PlayMatch();
    EXPECT_EQ(Window(), "GameRewardWindow");
    EXPECT_EQ(Game.Log.TakeErrors().size(), 1U);
}

TEST_F(MatchJourney, AReportThatTheServerRefusesLeavesNoTrace)
{
    Game.Arrange([](model::Club& club) { club.User->LeagueInfo->PlayedGames = club.IsRepeating ? 15 : 14; });
    Game.Get<IGameRewardManager>()->Report(test::ReportOf(Club(), "league_15", 1, 0));
    Game.Get<club::ILeagueManager>()->SearchMatch();
    EXPECT_EQ(Window(), "MainWindow") << "the last match of the run waits for its reward";
    Game.Save();
    EXPECT_TRUE(Club().Results.empty());
    EXPECT_EQ(app::GetStatValue(Club(), "offline_games_daily"), 0);
}

TEST_F(MatchJourney, ASquadOverItsLimitLeadsToTheTeamOrBackToTheMenu)
{
    TakeAName();
    DismissPopups();
    Game.Arrange(
        [](model::Club& club) { club.User->PlayerLimit = static_cast<int>(club.User->Players.size()) - 1; });
    ClickWhenShown("Play");
    WaitUntil([&] { return Popup(); });
    Wait(0.6);
    Look("team_limit");
    DismissPopups();
    EXPECT_EQ(Window(), "MainWindow");

    ClickWhenShown("Play");
    ClickWhenShown("Primary");
    Wait(1);
    EXPECT_EQ(Window(), "TeamWindow");
    Hand.Press(engine::Key::Back);
    Wait(1);
    EXPECT_EQ(Window(), "MatchSelectionWindow");
    EXPECT_TRUE(Popup()) << "nobody was sold";
}

TEST_F(MatchJourney, ANameThatTheServerRefusesIsTakenBack)
{
    Game.Arrange([](model::Club& club) {
        if (club.IsRepeating)
            club.User->Settings = {}; // The change throws there.
    });
    Game.Popups.clear();
    Game.Get<app::IUserManager>()->ChangeUserName("Jim");
    EXPECT_EQ(Club().User->Username, "Jim");
    Game.Save();
    EXPECT_NE(Club().User->Username, "Jim");
    EXPECT_FALSE(Club().User->Settings->UsernameValidated);
    EXPECT_EQ(Game.Popups, std::vector{core::Loca::Get("popup_name_change_refused")});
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
