#include "online/RelayClient.h"

#include "app/account/UserService.h"
#include "engine/base/Text.h"
#include "server/Server.h"
#include "support/Network.h"
#include "support/ScriptedPeer.h"
#include "support/TemporaryFolder.h"

#include <fmt/format.h>
#include <gtest/gtest.h>

#include <thread>

namespace online {
namespace {

const RelayLobby kDuel{"duell_100", LobbyType::Filtered};
const RoomOptions kOptions{.Properties = {"duell_100", 100, "duell_100"}};

// A relay client, and all that it reports as words.
class Client : public IRelayListener {
public:
    explicit Client(test::Network& network)
        : Relay(network.Services.BuildInstance(MakeRelayClient))
        , _listening(Relay->AddListener(*this))
        , _hearing(Relay->OnEvent.Subscribe([this](const RelayEventStruct& event) {
            Note(event.Text().value_or(engine::NameOf(event.EventCode)));
        }))
    {
    }

    std::string Told() const { return engine::Join(Words, " "); }

    core::Service<IRelayClient> Relay;
    std::vector<std::string> Words;

private:
    void Note(const std::string& word) { Words.push_back(word); }
    void Note(const char* word, auto code) { Note(fmt::format("{}:{}", word, static_cast<int>(code))); }

    void OnConnectedToMaster() override { Note("master"); }
    void OnFailedToConnect(DisconnectCause cause) override { Note("unreachable", cause); }
    void OnConnectionFail(DisconnectCause cause) override { Note("lost", cause); }
    void OnMaxCcuReached() override { Note("full"); }
    void OnDisconnected() override { Note("disconnected"); }
    void OnJoinedLobby() override { Note("lobby"); }
    void OnLeftLobby() override { Note("no-lobby"); }
    void OnCreatedRoom() override { Note("created"); }
    void OnJoinedRoom() override { Note("joined"); }
    void OnLeftRoom() override { Note("left"); }
    void OnRoomPropertiesChanged() override { Note("properties"); }
    void OnRandomJoinFailed(RoomError error, const std::string&) override { Note("none", error); }
    void OnJoinRoomFailed(RoomError error, const std::string&) override { Note("refused", error); }
    void OnPlayerConnected(const RelayPlayer& player) override { Note("came", player.ActorNumber); }
    void OnPlayerDisconnected(const RelayPlayer& player) override { Note("went", player.ActorNumber); }
    void OnPlayerActivityChanged(const RelayPlayer& player) override
    {
        Note(player.IsInactive ? "inactive" : "active");
    }
    void OnPlayerPropertiesChanged(const RelayPlayer& player) override { Note("leads", player.ActorNumber); }
    void OnWebCallAnswer() override { Note("answered"); }

    engine::Subscription _listening, _hearing;
};

// The client against a real server. The game's clock stands still, so nothing is ever late.
struct RelayClientTest : testing::Test {
    RelayClientTest()
    {
        bool isLoggedIn = false;
        const auto users = network.Services.BuildInstance(net::MakeService<app::UserService>);
        const auto answered = users->loginAction.OnComplete.Subscribe([&](auto&) { isLoggedIn = true; });
        users->loginAction.Send(std::string(64, 'a'), app::ClientLoginData());
        RunUntil([&] { return isLoggedIn; });
        rival.Connect();
    }

    void RunUntil(const std::function<bool()>& condition)
    {
        for (int i = 0; i < 30'000 && !condition(); ++i) {
            network.Frames(1, 0);
            std::this_thread::sleep_for(std::chrono::milliseconds(1));
        }
    }

    void Expect(const std::string& words)
    {
        RunUntil([&] { return client.Words.size() >= engine::Split(words, ' ').size(); });
        ASSERT_EQ(client.Told(), words);
        client.Words.clear();
    }

    void MeetRival()
    {
        rival.Create();
        relay.Connect("1");
        Expect("master");
        relay.JoinRandomRoom(kDuel, {"duell_100", 0, 200, "duell_100"});
        Expect("joined ResultCode='150'");
    }

    // The server's time passes while the game has no frame.
    void Sleep(int seconds)
    {
        for (int i = 0; i < seconds; ++i) {
            serverClock.Advance(1);
            rival.Listen();
        }
    }

    test::TemporaryFolder folder;
    engine::ManualClock serverClock;
    server::Server server{{.Folder = folder.Path(), .Clock = &serverClock}};
    test::Network network{server.Endpoint(), net::MakeHttpTransport};
    Client client{network};
    IRelayClient& relay = *client.Relay;
    test::ScriptedPeer rival{test::ScriptedPeer::RoadTo(server.Endpoint()), 1};
};

TEST_F(RelayClientTest, SearchesMeetsAndTalksAlsoWhileTimeStandsStill)
{
    network.Runtime.SetTimeScale(0);
    relay.Connect("1");
    Expect("master");
    EXPECT_TRUE(relay.IsOnMaster() && relay.AreOthersAbout());
    EXPECT_EQ(relay.Region(), "127.0.0.1");
    relay.Connect("1");
    relay.JoinRandomRoom(kDuel, {"duell_100", 0, 200, "duell_100"});
    Expect("master none:32760");
    relay.CreateRoom({.Properties = {.TemplateId = "duell_100"}}, kDuel);
    Expect("created joined");
    const std::string left = relay.CurrentRoom()->Name;
    relay.LeaveRoom(LeaveMode::IfAlone);
    Expect("left master");
    relay.RejoinRoom(left);
    Expect("refused:32748");

    relay.CreateRoom({.Properties = {.TemplateId = "duell_100"}}, kDuel);
    Expect("created joined");
    relay.SetRoomProperties(kOptions.Properties);
    Expect("properties");
    rival.JoinRandom();
    relay.LeaveRoom(LeaveMode::IfAlone);
    Expect("came:2 ResultCode='150'");
    EXPECT_TRUE(relay.IsMasterClient() && relay.IsConnectedAndReady());
    relay.SetRoomAccess(false, false);
    relay.RaiseEvent({EventCode::GameStart, 1});
    RunUntil([&] { return rival.Step() && !rival.Received.empty(); });
    EXPECT_FALSE(rival.Room.IsOpen);
    rival.Raise(EventCode::Emote, 1, R"("wave")");
    Expect("EventAck wave");
    rival.Leave(LeaveMode::AsInactive);
    Expect("inactive");
    rival.Rejoin();
    Expect("active");
}

TEST_F(RelayClientTest, ARejoinTellsWhatHasHappenedMeanwhile)
{
    MeetRival();
    RunUntil([&] { // A request that is under way may come late, and then counts as a sign of life.
        if (relay.IsConnected())
            Sleep(7);
        return !client.Words.empty();
    });
    Expect("lost:1041 disconnected");
    EXPECT_FALSE(relay.CurrentRoom());
    rival.Leave();
    relay.ReconnectAndRejoin();
    Expect("joined went:1 leads:2 ResultCode='152'");
}

TEST_F(RelayClientTest, AConnectDuringADisconnectComesAfterIt)
{
    MeetRival();
    relay.RaiseEvent({EventCode::GameStart, 1});
    relay.LeaveRoom();
    relay.Disconnect();
    EXPECT_FALSE(relay.KnowsLastServer());
    relay.Connect("1");
    Expect("disconnected master");
    EXPECT_TRUE(rival.Heard().ends_with("GameStart#1 RoomChanged ResultCode='152'"));
    relay.Disconnect();
    RunUntil([&] { return relay.State() == ClientState::Disconnected; });
    Expect("disconnected");
}

TEST_F(RelayClientTest, WhoDisconnectsWhileHeEntersARoomDoesNotStayInIt)
{
    rival.Create();
    relay.Connect("1");
    Expect("master");
    relay.JoinRandomRoom(kDuel, {"duell_100", 0, 200, "duell_100"});
    relay.Disconnect();
    RunUntil([&] { return rival.Heard().ends_with("'152'"); });
    EXPECT_EQ(rival.Room.PlayerCount(), 1);
}

TEST_F(RelayClientTest, GoingOfflineLeavesTheRoomWithoutAWord)
{
    MeetRival();
    relay.SetHosting(HostingOption::OfflineMode);
    RunUntil([&] { return rival.Heard().ends_with("'152'"); });
    EXPECT_EQ(rival.Room.PlayerCount(), 1);
    EXPECT_EQ(client.Told(), "");
}

// The client over a network that delivers only what the test says.
struct RelayLinkTest : testing::Test {
    void Answer(const RelayReply& reply)
    {
        network.Frames(1);
        network.Transport->Reply(engine::ToJson(reply));
        network.Frames(1);
    }
    void Connect()
    {
        relay.Connect("1");
        Answer({.Status = RelayStatus::Ok, .News = {{.Kind = NewsKind::Connected}}});
        client.Words.clear();
    }
    void EnterRoom()
    {
        Connect();
        Answer({.Status = RelayStatus::Ok,
            .News = {{.Kind = NewsKind::JoinedRoom, .Room = RelayRoom{.Name = "room"}}}});
        client.Words.clear();
    }

    test::Network network;
    Client client{network};
    IRelayClient& relay = *client.Relay;
};

TEST_F(RelayLinkTest, EachFailureHasItsCauseAndNoneBringsAPopup)
{
    const auto fail = [&] {
        network.Frames(1);
        network.Transport->Fail(network.Transport->Requests.size() - 1);
    };
    const auto connect = [&] { relay.Connect("1"); };
    const std::pair<std::function<void()>, const char*> cases[] = {
        {[&] { connect(), fail(); }, "unreachable:1023"},
        {[&] { connect(), network.Frames(7, 1); }, "unreachable:1023"},
        {[&] { connect(), Answer({.Status = RelayStatus::TooManyUsers}); }, "full"},
        {[&] { Connect(), fail(); }, "lost:1040"},
        {[&] { Connect(), network.Frames(6, 1); }, "lost:1040"},
        {[&] { Connect(), Answer({.Status = RelayStatus::UnknownPeer}); }, "lost:1041"},
        {[&] { Connect(), network.Transport->Reply("<html>"); }, "lost:1040"},
        {[&] {
             Connect(), Answer({RelayStatus::Ok, false, {{.Kind = NewsKind::JoinedRoom}}});
         },
            "lost:1040"},
    };
    for (const auto& [happen, word] : cases) {
        client.Words.clear();
        happen();
        network.Frames(1);
        EXPECT_EQ(client.Told(), word + std::string(" disconnected"));
        EXPECT_TRUE(relay.KnowsLastServer() && !relay.IsConnected());
    }
    EXPECT_EQ(relay.RejectedPackets(), 2);
    EXPECT_TRUE(network.TakeMessages().empty());
    EXPECT_EQ(network.Transport->Newest().url, "https://club.example/json/relay");
}

TEST_F(RelayLinkTest, AReplyThatCameDuringALongFrameIsNotLate)
{
    Connect();
    network.Transport->Reply(engine::ToJson(RelayReply{.Status = RelayStatus::Ok}));
    network.Frames(1, 30);
    EXPECT_TRUE(relay.IsConnected());
}

TEST_F(RelayLinkTest, OperationsGoOneAfterTheOtherAndARepeatedEventWaitsOnce)
{
    EnterRoom();
    const size_t before = network.Transport->Requests.size();
    for (const int id : {1, 1, 2, 1})
        relay.RaiseEvent({EventCode::EventAck, id});
    network.Frames(3);
    EXPECT_EQ(network.Transport->Requests.size(), before + 1);
    Answer({.Status = RelayStatus::Ok});
    Answer({.Status = RelayStatus::Ok});
    EXPECT_EQ(network.Transport->Requests.size(), before + 2);
}

TEST_F(RelayLinkTest, OnlyAReportThatTheServerTakesIsAnswered)
{
    EnterRoom();
    relay.RaiseEvent({EventCode::GameStart, 1});
    relay.Report({});
    relay.Report({});
    Answer({.Status = RelayStatus::Ok});
    EXPECT_EQ(client.Told(), "");
    Answer({.Status = RelayStatus::Ok});
    EXPECT_EQ(client.Told(), "answered");
    Answer({.Status = RelayStatus::UnknownPeer});
    EXPECT_EQ(client.Told(), "answered lost:1041 disconnected");
}

TEST_F(RelayLinkTest, NothingIsReportedAfterAListenerHasDisconnected)
{
    EnterRoom();
    const engine::Subscription leaving = relay.OnEvent.Subscribe([&](auto&) { relay.Disconnect(); });
    const RelayNews event{.Kind = NewsKind::Event, .Event = RelayEventStruct{EventCode::GameConceded, 1}};
    Answer({RelayStatus::Ok, false, {event, event, {.Kind = NewsKind::LeftRoom}}});
    network.Frames(2);
    EXPECT_EQ(client.Told(), "GameConceded disconnected");
}

TEST_F(RelayLinkTest, OfflineNeedsNoServer)
{
    relay.SetHosting(HostingOption::OfflineMode);
    relay.Settings.AutoJoinLobby = true;
    const std::function<void()> steps[] = {[&] { relay.Connect("1"); }, [&] { relay.JoinRandomRoom(kDuel); },
        [&] { relay.CreateRoom(kOptions, kDuel); },
        [&] {
            relay.RaiseEvent({EventCode::GameStart, 1});
        },
        [&] { relay.LeaveRoom(); }, [&] { relay.Disconnect(); }};
    for (const auto& step : steps) {
        const std::string before = client.Told();
        step();
        EXPECT_EQ(client.Told(), before) << "nobody is called from inside an operation";
        network.Frames(1);
    }
    EXPECT_EQ(
        client.Told(), "master lobby none:32760 no-lobby created joined left master lobby disconnected");
    EXPECT_TRUE(network.Transport->Requests.empty());
}

}
}
