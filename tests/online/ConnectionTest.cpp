#include "club/LeagueManager.h"
#include "core/Localization.h"
#include "engine/input/EndSignals.h"
#include "engine/input/Input.h"
#include "match/Game.h"
#include "match_flow/MatchManager.h"
#include "model/app/AccountChanges.h"
#include "model/app/StatisticRules.h"
#include "model/economy/BalanceRules.h"
#include "net/Changes.h"
#include "net/RemoteServices.h"
#include "net/ServerAddress.h"
#include "net/ZeJsonCall.h"
#include "online/RelayClient.h"
#include "online/RelayConnectionManager.h"
#include "online/RelayDebugLogHelper.h"
#include "online/RelayEventManager.h"
#include "online/RelayMessages.h"
#include "park/ParkSimulator.h"
#include "support/Clubs.h"
#include "support/ScriptedPeer.h"
#include "support/Visitor.h"
#include "support/Weather.h"

#include <algorithm>

namespace online {
namespace {

using enum ConnectionState;
using match::TurnFlags;
using test::Weather;

// One whole game, and an opponent who is no game.
class Connection : public testing::Test, public test::Visitor {
protected:
    Connection()
    {
        Weather::IsPunctual = true;
        Game.Get<net::IChanges>()->Make(app::SetLoginPasswordCommand{.Login = "Jim"});
        for (Wait(0.5); Popup(); Wait(0.5))
            Hand.Press(engine::Key::Back);
        Game.Popups.clear();
    }
    ~Connection() override { Weather::Clear(); }

    void SearchDuel()
    {
        const auto duels = Game.Get<match_flow::IMatchManager>();
        duels->SearchMatch(core::FindById(duels->Templates(), "duell_100"));
    }

    test::ScriptedPeer& Peer()
    {
        if (!_peer) {
            _peer.emplace(
                test::ScriptedPeer::RoadTo(Game.Get<net::IRemoteServices>()->MakeRequest("", "")->url), 2);
            _peer->Connect();
        }
        return *_peer;
    }

    void LetPeerJoin() // the game's room
    {
        Peer();
        SearchDuel();
        WaitUntil([&] { return Client->CurrentRoom().has_value(); });
        Peer().Send({.Operation = RelayOperation::JoinRoom, .Room = Client->CurrentRoom()->Name});
    }

    // The match begins here and waits for the peer's start.
    engine::Ref<match::Game> MeetPeer()
    {
        LetPeerJoin();
        WaitUntil([&] { return Games->GetCurrentGame() && Games->GetCurrentGame()->IsInitialized(); });
        Wait(0.3);
        Peer().Heard();
        return Games->GetCurrentGame();
    }

    engine::Ref<match::Game> KickOff()
    {
        const engine::Ref<match::Game> game = MeetPeer();
        Peer().Raise(EventCode::EventAck, 1);
        Peer().Raise(EventCode::GameStart, 1);
        WaitUntil([&] { return game->TurnActive(); });
        Peer().Heard();
        return game;
    }

    void ExpectBackAtTheMainWindow(const char* popup)
    {
        WaitFor("MainWindow");
        Wait(1);
        EXPECT_EQ(Game.Popups, std::vector{core::Loca::Get(popup)});
        EXPECT_TRUE(Popup());
        EXPECT_EQ(Manager->ActiveState(), Idle);
        EXPECT_FALSE(Games->GetCurrentGame() || Game.Get<park::ParkSimulator>()->MatchRunning);
        EXPECT_FALSE(Game.Runtime.Root().FindChild("Start/UI/Preparing")->IsActive());
    }

    // Returns the lines that the log gets from now on and that begin so.
    const std::vector<std::string>& Watch(const std::string& beginning)
    {
        _watching =
            core::Logger::LoggingMessage().Subscribe([this, beginning](const std::string& line, auto) {
                if (line.starts_with(beginning))
                    _lines.push_back(line.substr(beginning.size()));
            });
        return _lines;
    }

    const core::Service<IRelayConnectionManager> Manager = Game.Get<IRelayConnectionManager>();
    const core::Service<IRelayClient> Client = Game.Get<IRelayClient>();
    const core::Service<match_flow::IGameManager> Games = Game.Get<match_flow::IGameManager>();

private:
    std::optional<test::ScriptedPeer> _peer;
    std::vector<std::string> _lines;
    engine::Subscription _watching;
};

TEST_F(Connection, AloneTheTwentiethMatchOfADayIsFoundInThreeSecondsAndTheGroundsGoOnAfterwards)
{
    Game.Arrange([](model::Club& club) {
        app::SetStat(club, "offline_games_daily", 19);
        app::SetStat(club, "offline_games_for_mm_daily", 19);
    });
    SearchDuel();
    Wait(1.8);
    EXPECT_FALSE(Games->GetCurrentGame());
    EXPECT_TRUE(Game.Get<park::ParkSimulator>()->MatchRunning);
    engine::WindowNotices::Current().Minimised(true); // The search does not stand still for that.
    Wait(1.2);
    ASSERT_TRUE(Games->GetCurrentGame());
    EXPECT_EQ(Manager->ActiveState(), Offline);
    PlayMatch();
    ClickWhenShown("Continue");
    bool hasTicked = false;
    const auto ticking =
        Game.Get<core::IMessageBus>()->Subscribe<park::GameTickMessage>([&](auto&) { hasTicked = true; });
    WaitUntil([&] { return hasTicked; });
}

TEST_F(Connection, WithOthersAboutTheComputerStepsInLaterEachTimeAndNeverBeyondTheCap)
{
    Peer();
    const auto& filters = Watch("[Relay] Trying to join a room, filter: ");
    const auto search = [&] {
        const size_t before = filters.size(), most = before + 12;
        for (int frame = 0; !Games->GetCurrentGame() && filters.size() < most && frame < 900; ++frame) {
            const bool isWaiting = Client->CurrentRoom() && Client->CurrentRoom()->Properties.Rating;
            Game.Frames(1, isWaiting ? 0.2 : 0.02); // A cycle that finds the client between rooms is skipped.
        }
        Open("MainWindow");
        return filters.size() - before;
    };
    Game.Get<club::ILeagueManager>()->SearchMatch();
    EXPECT_EQ(search(), 6U);
    EXPECT_EQ(filters.front(), "C0 BETWEEN 4400 AND 4600 AND C1='league'");
    Game.Arrange([](model::Club& club) { app::SetStat(club, "offline_games_for_mm_daily", 1); });
    SearchDuel();
    EXPECT_EQ(search(), 10U);
    Game.Arrange([](model::Club& club) { app::SetStat(club, "offline_games_daily", 999); });
    Game.Get<club::ILeagueManager>()->SearchMatch();
    EXPECT_EQ(search(), 12U);
    EXPECT_EQ(filters.back(), "C0 BETWEEN 4150 AND 4850 AND C1='league'") << "It widens no further.";
}

TEST_F(Connection, ASearchThatTheRelayRefusesEndsAtTheMainWindow)
{
    Peer();
    Game.Arrange(
        [](model::Club& club) { economy::ChangeBalance(club, economy::Currency::Default, -1'000'000); });
    SearchDuel();
    ExpectBackAtTheMainWindow("popup_may_not_play_text");
}

TEST_F(Connection, AWindowThatOffersMatchesConnectsAndGivesTheConnectionUp)
{
    Open("LeagueWindow");
    EXPECT_TRUE(Client->IsOnMaster());
    Open("TeamWindow");
    EXPECT_FALSE(Client->IsConnected());
    Weather::Cut(1);
    Open("MatchSelectionWindow");
    ExpectBackAtTheMainWindow("popup_relay_connection_failed_text");
}

TEST_F(Connection, AWindowThatOffersMatchesCollectsAResultWhoseNoticeWasMissed)
{
    const auto result = test::ReportOf(Game.Club(), "duell_100", 2, 0).Result();
    Game.Arrange(
        [&](model::Club& club) { KeepResult(club, engine::MakeRef<match_flow::VOGameReward>(result)); });
    Open("MatchSelectionWindow");
    WaitUntil([&] { return match_flow::RatingOf(Game.Club(), "duell_100").MatchesTotal > 0; });
}

TEST_F(Connection, NobodyWaitsForAnOpponentWhoLeavesBeforeTheKickOff)
{
    MeetPeer();
    Peer().Leave();
    ExpectBackAtTheMainWindow("popup_game_void_text");
}

TEST_F(Connection, AConnectionThatIsLostBeforeTheKickOffDropsTheMatch)
{
    MeetPeer();
    Weather::Cut(30);
    Wait(19);
    EXPECT_EQ(Manager->ActiveState(), Ingame);
    ExpectBackAtTheMainWindow("popup_relay_connection_broke_text");
}

TEST_F(Connection, AnOpponentWhoComesOutBeforeTheMatchIsRetrievedIsNotMissed)
{
    LetPeerJoin();
    Peer().Raise(EventCode::GameStart, 1); // He does not repeat it.
    WaitUntil([&] { return Games->GetCurrentGame() && Games->GetCurrentGame()->TurnActive(); });
    EXPECT_TRUE(Peer().Heard().ends_with("EventAck#1 GameStart#1"));
}

TEST_F(Connection, AnEarlyEndOfATurnWaitsForThatTurnAndEventsLeaveOneAtATime)
{
    const engine::Ref<match::Game> game = MeetPeer();
    Peer().Raise(EventCode::GameStart, 1);
    Wait(0.15);
    Peer().Raise(EventCode::TurnFinished, 2, "1");
    Wait(0.15);
    EXPECT_EQ(game->CurrentTurn(), 0);
    EXPECT_EQ(Peer().Heard(), "EventAck#1 EventAck#2");
    WaitUntil([&] { return game->TurnActive(); });
    EXPECT_TRUE(game->HasFlag(TurnFlags::OpponentTurnFinished));

    Wait(8);
    EXPECT_EQ(Peer().Heard(), "GameStart#1") << "It is repeated after five seconds.";
    game->EndOwnTurn();
    Wait(0.3);
    EXPECT_EQ(Peer().Heard(), "GameStart#1");
    Peer().Raise(EventCode::EventAck, 1);
    Wait(0.3);
    EXPECT_EQ(Peer().Heard(), "TurnFinished#2");
}

TEST_F(Connection, NothingThatComesFromOutsideIsAnErrorOrMakesASecondMatch)
{
    const engine::Ref<match::Game> game = KickOff();
    const auto& dumps = Watch("[Relay Debug] Dumping");
    Game.Get<IRelayEventManager>()->SendStartNextTurn(1);
    Client->OnEvent({EventCode::EventAck, 99, {}, 2});
    Weather::Cut(1); // The relay would remove a game that acknowledges what it has never passed on.
    int id = 1;
    for (const auto& [code, content] :
        {std::pair(EventCode::TurnFinished, "7"), {EventCode::TurnFinished, "\"1\""},
            {EventCode::TurnExecute, "1"}, {EventCode::Emote, "{}"}, {EventCode::Emote, "\"general_error\""},
            {EventCode::RematchAccepted, ""}, {static_cast<EventCode>(9), ""}})
        Client->OnEvent({code, ++id, {content}, 2});
    Client->OnEvent({EventCode::TurnFinished, 2, {"1"}, 2}); // a duplicate
    Client->OnEvent({.EventCode = EventCode::Notice, .Content = {"\"ResultCode='999999999999'\""}});
    Client->OnEvent(NoticeOf(EventCode::GameCreationFinished));
    Wait(4);
    EXPECT_EQ(dumps.size(), 1U);
    EXPECT_EQ(Games->GetCurrentGame(), game);
    EXPECT_FALSE(game->HasFlag(TurnFlags::OpponentTurnFinished));
    EXPECT_EQ(Manager->ActiveState(), Ingame);
    EXPECT_EQ(Client->State(), ClientState::Joined);
}

TEST_F(Connection, TheTurnThatIsRunningIsPlayedOutWhenTheOpponentLeaves)
{
    const engine::Ref<match::Game> game = KickOff();
    Peer().Plan({{"[]", "[]"}}, false);
    Peer().Script.pop_front();
    Peer().Received.push_back({EventCode::GameStart, 1});
    game->EndOwnTurn();
    for (int step = 0; step < 50 && !game->HasFlag(TurnFlags::ActionsReceived); ++step) {
        Peer().Step();
        Game.Frames(1, 0.001);
    }
    ASSERT_TRUE(game->HasFlag(TurnFlags::ActionsReceived));
    Peer().Leave();
    Game.Frames(3, 0.001);
    WaitUntil([&] { return game->IsEnded(); });
    EXPECT_EQ(game->History().size(), 1U);
    EXPECT_EQ(game->UserTeam().Goals, 2);
    EXPECT_EQ(Game.Popups, std::vector{core::Loca::Get("other_player_left_room_text")});
}

TEST_F(Connection, ClosingTheWindowAsksFirstWhetherToGiveUpAndASignalDoesNot)
{
    const engine::EndSignals signals(Game.Runtime);
    const engine::Ref<match::Game> game = KickOff();
    engine::WindowNotices& window = engine::WindowNotices::Current();
    window.QuitAsked();
    Wait(0.5);
    Look("close_match");
    EXPECT_EQ(Game.Popups, std::vector{core::Loca::Get("popup_surrender_game_text")});
    Hand.Press(engine::Key::Return);
    Wait(1);
    EXPECT_FALSE(Popup() || game->IsEnded() || Game.Runtime.IsQuitting());

    window.QuitAsked();
    Wait(0.5);
    EXPECT_TRUE(Popup());
    EXPECT_FALSE(Game.Runtime.IsQuitting());
    raise(SIGTERM);
    Wait(0.5);
    EXPECT_TRUE(Game.Runtime.IsQuitting());
    Peer().Heard();
    EXPECT_EQ(Peer().Room.PlayerCount(), 1) << "The opponent need not wait.";
}

TEST_F(Connection, AHostStaysForASecondSoThatHisGuestHearsOfHisWin)
{
    const engine::EndSignals signals(Game.Runtime);
    net::ServerAddress::Chosen = {.IsOwn = true};
    const engine::Subscription tidy([] { net::ServerAddress::Chosen.reset(); });
    KickOff();
    raise(SIGTERM);
    Wait(0.8);
    EXPECT_FALSE(Game.Runtime.IsQuitting());
    Peer().Heard();
    EXPECT_EQ(Peer().Room.PlayerCount(), 1);
    Wait(0.8);
    EXPECT_TRUE(Game.Runtime.IsQuitting());
}

TEST_F(Connection, AnErrorSendsTheLastLinesWithoutSecretsAndDisconnects)
{
    KickOff();
    std::string sent;
    const auto sending = net::OnCallStep().Subscribe([&](net::CallStep step, const net::WebMessage& message) {
        if (step == net::CallStep::RequestCreated)
            sent += message.postData;
    });
    const std::string cookie(64, 'c');
    for (int line = 1; line < 40; ++line)
        LogRelay("line " + std::to_string(line) + ".");
    LogRelay("PHPSESSID=" + cookie);
    EXPECT_EQ(RelayDebugLogHelper::LastMessages().front().Message, "[Relay] line 10.");
    engine::Log(engine::LogKind::Error, "offside");
    EXPECT_EQ(Game.Log.TakeErrors().size(), 1U);
    EXPECT_EQ(Manager->ActiveState(), Idle);
    Wait(0.5);
    EXPECT_NE(sent.find("[Log] [Relay] line 39."), std::string::npos);
    EXPECT_NE(sent.find("Dumping Log to Server"), std::string::npos);
    EXPECT_EQ(sent.find(cookie), std::string::npos);
    EXPECT_NE(Peer().Heard().find("RoomChanged"), std::string::npos);
    EXPECT_EQ(Peer().Room.PlayerCount(), 1);
}

TEST_F(Connection, OfflineARoomIsFoundAtOnceAndNothingIsSent)
{
    int found = 0;
    const auto finding =
        Game.Get<core::IMessageBus>()->Subscribe<RelayFoundRoomMessage>([&](auto&) { ++found; });
    Manager->SetOfflineMode(true);
    Manager->ConnectService([&] { Client->CreateRoom({}, {}); });
    Wait(0.3);
    EXPECT_EQ(found, 2);
    EXPECT_EQ(Manager->ActiveState(), Offline);
    Game.Get<IRelayEventManager>()->SendGameStart();
    EXPECT_FALSE(Game.Get<IRelayEventManager>()->HasUnacknowledgedEvents());

    const size_t scenes = Game.Runtime.Root().Children().size() + 1;
    Game.Add("Way + SceneLoader scene=Prefabs/UI/Waiting disconnect=true\n    Button")
        .FindChild("Button")
        ->SendUpwards("Load");
    EXPECT_EQ(Game.Runtime.Root().Children().size(), scenes + 1);
    EXPECT_FALSE(Client->IsConnected());
}

TEST_F(Connection, TheRegionIsLearntAnewWithOneConnection)
{
    int calls = 0;
    Manager->ResetBestRegion([&] { ++calls; });
    EXPECT_EQ(Manager->CurrentServerRegion(), "");
    Wait(0.5);
    EXPECT_FALSE(Client->IsConnected());
    Manager->ConnectService();
    Open("InfoWindow");
    EXPECT_EQ(calls, 1);
    EXPECT_EQ(TextAt("Body/Content/Facts/ServerRegion"), "Server: local");
    Look("info");
}

}
}
