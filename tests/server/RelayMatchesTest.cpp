#include "RelayFixture.h"

#include "model/club/VOUserLeagueInfo.h"
#include "model/net/WebMessagePostData.h"
#include "server/Signals.h"
#include "support/FullDisk.h"

#include <algorithm>

namespace server {
namespace {

using namespace online;
using enum EventCode;
using RelayMatches = RelayFixture;

constexpr size_t kToTheWhistle = 1000; // turns
const std::string kAwayLoses = "2:0 / 0:2 left";
const std::string kPlan = R"("[]")";

std::string ScoreOf(const test::ScriptedMatch& played)
{
    return fmt::format("{0}:{1} / {1}:{0}", played.Goals[0], played.Goals[1]);
}

TEST_F(RelayMatches, TheRefereesScoreStandsWhateverALoserReports)
{
    const test::ScriptedMatch played = Prepare(kToTheWhistle);
    const auto record = home.Record();
    const core::MongoId& scorer = record->Teams[0]->Players[5]->Id;
    const match_flow::XpList goal{{match_flow::XpType::Goal, {scorer}}};
    Play();
    away.Report({.PlayerXp = goal, .Winner = match_flow::Result::AwayWin, .UserGoals = 9});
    EXPECT_EQ(Results(), " / ");
    Hush();
    home.Report({.PlayerXp = goal});
    EXPECT_EQ(home.Heard(), "ResultCode='151'");
    EXPECT_EQ(away.Heard(), "ResultCode='151'");
    EXPECT_EQ(Results(), ScoreOf(played));

    const match_flow::VOGameReward own = home.Results().at(0), other = away.Results().at(0);
    EXPECT_EQ(own.GameId, record->Id);
    EXPECT_NE(own.Id, record->Id);
    EXPECT_TRUE(own.IsHomeTeam && !other.IsHomeTeam && !own.IsOfflineGame);
    EXPECT_EQ(own.IsWon(), played.Goals[0] > played.Goals[1]);
    EXPECT_EQ(own.UsedPlayerIds.at(5), scorer);
    EXPECT_EQ(own.BonusPlayerXp.size(), 1U);
    EXPECT_TRUE(other.BonusPlayerXp.empty()) << "he has named a footballer of the other side";

    const int next = static_cast<int>(2 * played.Turns.size() + 2);
    home.Raise(Emote, next, R"("wave")");
    EXPECT_EQ(away.Heard(), fmt::format("Emote#{}", next)) << "the room stays for emotes and a rematch";
    home.Report({.UserLeft = true});
    home.Leave();
    away.Leave();
    server.reset();
    Wait(60, {});
    EXPECT_EQ(Results(), ScoreOf(played)) << "a match is decided once";
}

TEST_F(RelayMatches, LeavingJustBeforeTheWhistleChangesNothing)
{
    const test::ScriptedMatch played = Prepare(kToTheWhistle);
    Play();
    away.Leave();
    Wait(14, {&home});
    EXPECT_EQ(Results(), " / ");
    Wait(1, {&home});
    EXPECT_EQ(Results(), ScoreOf(played));
}

TEST_F(RelayMatches, WhoClaimsAWinInTheThirdTurnLosesAndIsRemoved)
{
    Prepare(2);
    Play();
    away.Report({.Winner = match_flow::Result::AwayWin, .UserGoals = 2});
    Hush();
    Wait(15, {&home, &away});
    EXPECT_EQ(home.Heard(), "RoomChanged ResultCode='151'");
    EXPECT_EQ(away.Heard(), "LeftRoom ResultCode='151'");
    EXPECT_EQ(Results(), kAwayLoses);

    const match_flow::VOGameReward won = home.Results().at(0), lost = away.Results().at(0);
    EXPECT_GT(won.OwnEloChange.Rating, 100);
    EXPECT_FLOAT_EQ(lost.OwnEloChange.Rating, -won.OwnEloChange.Rating);
    EXPECT_LT(won.OwnEloChange.RatingDeviation, 0);
    EXPECT_EQ(won.OpponentElo.Rating, 1000);
}

TEST_F(RelayMatches, AnIllegalPlanLosesWhoeverReportsFirst)
{
    const test::ScriptedMatch played = Prepare(2);
    away.Script.back().Content = net::JsonOf(played.Turns[1].Home); // He moves the other side's footballers.
    Play();
    home.Report();
    away.Report();
    EXPECT_EQ(Results(), kAwayLoses);
}

TEST_F(RelayMatches, GivingUpLosesEvenWhileAPlanIsHeld)
{
    KickOff();
    home.Raise(TurnFinished, 2, "1");
    away.Raise(TurnFinished, 2, "1");
    Play();
    away.Raise(TurnExecute, 3, kPlan);
    home.Report();
    away.Report({.UserLeft = true});
    EXPECT_EQ(Results(), kAwayLoses);
}

TEST_F(RelayMatches, WhoFirstGivesUpLoses)
{
    KickOff();
    away.Raise(GameConceded, 2);
    home.Raise(GameConceded, 2);
    home.Report({.UserLeft = true});
    EXPECT_EQ(Results(), kAwayLoses);
}

TEST_F(RelayMatches, WhoNeverFinishesATurnIsRemovedAfterTheTurnTimeAndFortySeconds)
{
    KickOff();
    Wait(10, {&home, &away});
    home.Raise(TurnFinished, 2, "1");
    Wait(59, {&home, &away});
    EXPECT_EQ(home.Room.PlayerCount(), 2);
    Wait(1, {&home, &away});
    EXPECT_EQ(home.Room.PlayerCount(), 1);
    home.Report();
    EXPECT_EQ(Results(), kAwayLoses);
}

TEST_F(RelayMatches, WhoWithholdsAcknowledgementsIsLateAndNotTheSideThatHeBlocks)
{
    KickOff();
    away.Raise(TurnFinished, 2, "1");
    Wait(30, {&home, &away});
    away.Acknowledges = false;
    home.Raise(Emote, 2, R"("wave")");
    Wait(39, {&home, &away}); // The time of the home side's turn would be over by now.
    EXPECT_EQ(home.Room.PlayerCount(), 2);
    Wait(1, {&home, &away});
    home.Report();
    EXPECT_EQ(Results(), kAwayLoses);
}

TEST_F(RelayMatches, TheTimeOfAWaitingSideStandsStillAndThenGoesOn)
{
    KickOff();
    home.Raise(TurnFinished, 2, "1");
    Wait(30, {&home, &away});
    away.Raise(Emote, 2, R"("wave")");
    home.Acknowledges = false;
    Wait(35, {&home, &away});
    home.Raise(EventAck, 2);
    Wait(29, {&home, &away});
    EXPECT_EQ(home.Room.PlayerCount(), 2);
    Wait(1, {&home, &away});
    EXPECT_EQ(home.Room.PlayersToString(), "#1 (local) (master)");
}

TEST_F(RelayMatches, WhoWaitsForTheOthersPlanNeverSeesIt)
{
    KickOff();
    home.Raise(TurnFinished, 2, "1");
    away.Raise(TurnFinished, 2, "1");
    Play();
    Hush();
    home.Raise(TurnExecute, 3, kPlan);
    home.Raise(TurnExecute, 3, kPlan);
    away.Rejoin();
    Wait(40, {&home, &away});
    EXPECT_EQ(away.Heard(), "JoinedRoom ResultCode='150' LeftRoom");
    home.Report();
    EXPECT_EQ(Results(), kAwayLoses);
}

TEST_F(RelayMatches, OfARepeatedEventTheStoredCopyIsPassedOn)
{
    KickOff();
    home.Raise(Emote, 2, R"("first")");
    away.Rejoin(); // What was under way to him is lost.
    home.Raise(Emote, 2, R"("second")");
    EXPECT_EQ(away.Heard(), "JoinedRoom ResultCode='150' Emote#2 Emote#2");
    away.Received.clear();
    home.Raise(GameConceded, 2);
    away.Step();
    away.Step();
    EXPECT_EQ(away.Received.at(0).Text(), "first");
    EXPECT_EQ(away.Received.at(0).SenderId, 1);
    EXPECT_EQ(home.Heard(), "EventAck#2");
    home.Raise(Emote, 2, R"("first")");
    EXPECT_EQ(home.Heard(), "EventAck#2")
        << "an acknowledgement that was lost does not depend on the opponent";
}

TEST_F(RelayMatches, BeyondFiftyASecondEventsAreDroppedButNoAcknowledgement)
{
    KickOff();
    Wait(1, {&home, &away});
    for (int i = 0; i < 80; ++i)
        home.Raise(Emote, 2, R"("wave")");
    away.Raise(Emote, 2, R"("wave")");
    home.Raise(EventAck, 2);
    const std::string heard = away.Heard();
    EXPECT_EQ(std::ranges::count(heard, '#'), 51);
    EXPECT_TRUE(heard.ends_with("EventAck#2"));
}

TEST_F(RelayMatches, WhoBreaksTheRulesOfEventsIsRemovedAndLoses)
{
    const std::vector<RelayEventStruct> faults[] = {
        {{static_cast<EventCode>(7), 2}},
        {{Notice, 2, {R"("ResultCode='151'")"}}},
        {{GameRewardsAvailable, 2}},
        {{Emote, 2, {"5"}}},
        {{Emote, 2, net::JsonOf(std::string(8 << 10, 'x'))}},
        {{TurnFinished, 2, {R"("1")"}}},
        {{RematchWanted, 2, {"{}"}}},
        {{RematchWanted, 3}},
        {{RematchWanted, 0}},
        {{RematchWanted, 2}, {RematchWanted, 3}},
        {{EventAck, 2}},
        {{GameStart, 2}},
        {{TurnFinished, 2, {"2"}}},
        {{TurnExecute, 2, {kPlan}}},
    };
    for (const auto& events : faults) {
        KickOff();
        for (const RelayEventStruct& event : events)
            away.Raise(event.EventCode, event.Id, event.Content.Text);
        EXPECT_EQ(away.Heard(), "LeftRoom") << &events - faults;
        home.Leave();
        EXPECT_EQ(Results(), kAwayLoses) << &events - faults;
        home = NewPeer(10 + 2 * static_cast<int>(&events - faults));
        away = NewPeer(11 + 2 * static_cast<int>(&events - faults));
        home.Connect();
        away.Connect();
    }
}

TEST(EventOrder, ASideHasAThousandEvents256KilobytesAndFinishesNoTurnAhead)
{
    EventOrder order(20, 0);
    const auto add = [&](int side, EventCode code, const std::string& json = "") {
        const RelayEventStruct event{code, order.NewestId(side) + 1, {json}};
        if (!order.MayFollow(side, event))
            return false;
        order.Add(side, event, 0);
        order.Acknowledge(side, 0);
        return true;
    };
    EXPECT_TRUE(add(0, GameStart));
    EXPECT_FALSE(add(0, TurnFinished, "1"));
    EXPECT_TRUE(add(1, GameStart) && add(0, TurnFinished, "1"));
    EXPECT_FALSE(add(0, TurnExecute, kPlan) || add(0, TurnFinished, "2"));
    EXPECT_TRUE(add(1, TurnFinished, "1") && add(0, TurnExecute, kPlan));
    EXPECT_FALSE(add(0, TurnExecute, kPlan) || add(0, TurnFinished, "2"));
    while (order.NewestId(0) < 2000 && add(0, RematchWanted)) { }
    EXPECT_EQ(order.NewestId(0), 1000);
    const std::string largest = '"' + std::string(kLargestEvent - 2, 'x') + '"';
    while (order.NewestId(1) < 1000 && add(1, Emote, largest)) { }
    EXPECT_EQ(order.NewestId(1), 2 + 31);
}

TEST_F(RelayMatches, IfBothFallSilentTheMatchIsVoidUnlessOneComesBack)
{
    KickOff();
    Wait(10, {&home});
    clock.Advance(3600);
    EXPECT_EQ(Results(), " / ");

    home.Connect();
    away.Connect();
    KickOff();
    Wait(20, {});
    home.Rejoin();
    Wait(17, {&home});
    clock.Advance(5);
    home.Report();
    EXPECT_EQ(Results(), kAwayLoses);
}

TEST_F(RelayMatches, TheVerdictGoesByWhoWasThereWhenItWasDueHoweverLateSomebodyAsks)
{
    for (const bool comesBack : {false, true}) {
        home.Connect();
        away.Connect();
        Prepare(1);
        Play();
        server.reset();
        home.LogIn();
        clock.Advance(10);
        if (comesBack)
            away.Rejoin();
        clock.Advance(30);
        EXPECT_EQ(Results(), comesBack ? "0:2 left / 2:0" : " / ");
    }
}

TEST_F(RelayMatches, WhoLeavesALostOpponentLosesOnlyIfThatOneComesBack)
{
    int number = 10;
    for (const bool comesBack : {false, true}) {
        for (const bool startsAnew : {false, true}) {
            home = NewPeer(number++); // A result that waits would keep the club from its next match.
            away = NewPeer(number++);
            home.Connect();
            away.Connect();
            KickOff();
            Wait(10, {&home});
            startsAnew ? home.LogIn() : home.Leave();
            if (comesBack) {
                away.Rejoin();
                Wait(20, {&away});
            }
            clock.Advance(60);
            EXPECT_EQ(Results(), comesBack ? "0:2 left / 2:0" : " / ");
        }
    }
}

TEST_F(RelayMatches, WhoIsLateLosesEvenIfTheOtherIsAway)
{
    KickOff();
    home.Raise(TurnFinished, 2, "1");
    Wait(52, {&home, &away});
    Wait(40, {&away});
    EXPECT_EQ(Results(), kAwayLoses);
}

TEST_F(RelayMatches, AMatchWhosePlayersHaveBothGoneGetsItsVerdictWhenOneAsks)
{
    const test::ScriptedMatch played = Prepare(kToTheWhistle);
    Play();
    clock.Advance(3600);
    EXPECT_EQ(Results(), ScoreOf(played));
}

TEST_F(RelayMatches, AMatchGoesOnAfterARestartAndAfterAFullDisk)
{
    const test::ScriptedMatch played = Prepare(kToTheWhistle);
    for (int round = 0; !home.Script.empty() || !away.Script.empty(); ++round) {
        ASSERT_LT(round, 1000);
        if (round % 7 == 6)
            server.reset();
        Server();
        std::optional<test::FullDisk> full;
        if (round % 11 == 5)
            full.emplace();
        clock.Advance(0.1);
        for (Peer* const peer : {&home, &away}) {
            if (!peer->Step())
                peer->Rejoin();
        }
    }
    EXPECT_EQ(away.Received.size(), 2 * played.Turns.size() + 1);
    home.Rejoin();
    home.Report();
    server.reset();
    away.Rejoin();
    away.Report();
    EXPECT_EQ(Results(), ScoreOf(played));
}

TEST_F(RelayMatches, EachClubOfNeighbouringLeaguesGetsItsOwnLeague)
{
    Arrange(away, [](Club& club) { club.User->LeagueInfo->CurrentLeague = "league_14"; });
    EXPECT_EQ(Meet("league_15", "league_14")->GameTemplateId, "league_15");
    EXPECT_EQ(away.Record()->GameTemplateId, "league_14");
    home.Plan({}, true);
    away.Plan({}, false);
    Play();
    home.Leave();
    away.Leave();
    EXPECT_EQ(home.Results().at(0).GameTemplateId, "league_15");
    EXPECT_EQ(away.Results().at(0).GameTemplateId, "league_14");
}

TEST_F(RelayMatches, AResultIsStoredBesideAHundredOthersAndWithoutTheDeletedOpponent)
{
    Arrange(home, [](Club& club) {
        club.Results.assign(
            100, engine::MakeRef<match_flow::VOGameReward>(match_flow::VOGameReward{.IsOfflineGame = true}));
    });
    KickOff();
    away.Call("user", "deleteUser");
    Wait(51, {&home});
    EXPECT_EQ(home.Results().at(100).ScoredGoals, 2);
}

TEST_F(RelayMatches, WhenTheRefereeFailsTheMatchIsVoidAndTheLogSaysWhy)
{
    referee = "/bin/false";
    Arrange(home, [](Club&) {});
    Prepare(1);
    Play();
    Hush();
    home.Report();
    away.Report();
    EXPECT_EQ(home.Heard(), "ResultCode='152'");
    EXPECT_EQ(Results(), " / ");
    EXPECT_NE(engine::ReadFile(folder / "server.log")->find("the referee failed: he gave no answer"),
        std::string::npos);
}

TEST(Referee, HasTenSeconds)
{
    struct Hurrying : engine::ManualClock {
        double Seconds() override { return ++Looks; }
        int Looks = 0;
    } clock;
    const engine::ClockScope scope(clock);
    test::TemporaryFolder folder;
    engine::WriteFile(folder / "sleeper", "#!/bin/sh\nexec sleep 1000\n");
    std::filesystem::permissions(folder / "sleeper", std::filesystem::perms::owner_all);
    BlockBrokenPipes();
    EXPECT_THROW(AskReferee(folder / "sleeper", std::string(1 << 20, ' '), false), engine::Error);
    EXPECT_EQ(clock.Looks, 12);
    EXPECT_THROW(AskReferee(folder / "missing", "", false), engine::Error);
}

}
}
