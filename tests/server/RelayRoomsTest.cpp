#include "RelayFixture.h"

#include "engine/base/Text.h"
#include "model/club/VOTeam.h"
#include "model/club/VOUserLeagueInfo.h"

#include <list>

namespace server {
namespace {

using namespace online;
using RelayRooms = RelayFixture;

const RelayLobby kDuel{"duell_100", LobbyType::Filtered};

TEST_F(RelayRooms, AFullRoomMakesAMatchFromTheServersRecords)
{
    home.Create();
    EXPECT_EQ(home.Heard(), "CreatedRoom");
    EXPECT_FALSE(home.Record());
    away.JoinRandom();
    EXPECT_EQ(home.Heard(), "RoomChanged ResultCode='150'");
    EXPECT_EQ(away.Heard(), "JoinedRoom ResultCode='150'");
    EXPECT_EQ(away.Room.PlayersToString(), "#1 (master), #2 (local)");

    const auto record = away.Record();
    EXPECT_EQ(engine::ToJson(record), engine::ToJson(home.Record()));
    EXPECT_EQ(record->Teams.at(0)->UserId, home.Club);
    EXPECT_EQ(record->Teams.at(1)->Players.size(), 6U);
    EXPECT_FALSE(record->IsOffline);

    Peer third = NewPeer(3);
    third.Room = home.Room;
    EXPECT_FALSE(third.Record());
    third.Connect();
    third.JoinRandom();
    third.Send({.Operation = RelayOperation::JoinRoom, .Room = home.Room.Name});
    third.Send({.Operation = RelayOperation::RejoinRoom, .Room = home.Room.Name});
    third.Send({.Operation = RelayOperation::JoinRoom, .Room = "nowhere"});
    EXPECT_EQ(third.Heard(),
        "Connected RandomJoinFailed:NoRoomFits JoinFailed:ClosedOrFull JoinFailed:NotAMember "
        "JoinFailed:NoSuchRoom");
}

TEST_F(RelayRooms, ARandomJoinTakesTheOldestRoomThatFits)
{
    home.Create();
    const std::pair<RelayLobby, RoomFilter> misses[] = {
        {kDuel, {"duell_100", 101, 200, "duell_100"}},
        {kDuel, {"duell_100", 0, 99, "duell_100"}},
        {kDuel, {"duell_100", 0, 200, "other"}},
        {kDuel, {"duell_0", 0, 200, "duell_100"}},
        {kDuel, {.TemplateId = "duell_100", .ReservedFor = away.Club}},
        {{"duell_0", LobbyType::Filtered}, {"duell_100", 0, 200, "duell_100"}},
        {{}, {}},
    };
    for (const auto& [lobby, filter] : misses) {
        away.Send({.Operation = RelayOperation::JoinRandomRoom, .Lobby = lobby, .Filter = filter});
        EXPECT_EQ(away.Heard(), "RandomJoinFailed:NoRoomFits") << engine::ToJson(filter);
    }

    std::list<Peer> hosts;
    for (int i = 3; i < 8; ++i) {
        hosts.push_back(NewPeer(i));
        hosts.back().Connect();
        hosts.back().Create();
        hosts.back().Listen();
    }
    auto host = hosts.begin();
    home.Send({.Operation = RelayOperation::ChangeRoom, .IsOpen = false});
    host++->Send({.Operation = RelayOperation::ChangeRoom, .IsVisible = false});
    host++->Leave(LeaveMode::AsInactive);
    host++->Call("user", "deleteUser");
    away.JoinRandom();
    away.Listen();
    EXPECT_EQ(away.Room.Name, host->Room.Name);
}

TEST_F(RelayRooms, AClubThatMayNotPlayNeitherCreatesNorJoins)
{
    const std::pair<const char*, std::function<void(Club&)>> obstacles[] = {
        {"duell_100", [](Club& club) { club.User->Teams[0]->Players[3]->Id = {}; }},
        {"duell_100", [](Club& club) { club.User->Players[2]->CurrentStamina = 0; }},
        {"duell_100", [](Club& club) { club.User->Players[2]->MatchesPlayed = 10'000; }},
        {"duell_100", [](Club& club) { club.User->Balance.Amounts[economy::Currency::Default] = 99; }},
        {"duell_100",
            [](Club& club) {
                club.Results = {engine::MakeRef<match_flow::VOGameReward>(
                    match_flow::VOGameReward{.GameTemplateId = "duell_0"})};
            }},
        {"league_15", [](Club& club) { club.User->LeagueInfo->PlayedGames = 15; }},
        {"league_3", [](Club&) {}},
        {"training", [](Club&) {}},
        {"made_up", [](Club&) {}},
    };
    std::string sound;
    Arrange(home, [&](Club& club) { sound = engine::ToJson(club); });
    for (const auto& obstacle : obstacles) {
        Arrange(home, [&](Club& club) {
            club = engine::FromJson<Club>(sound);
            obstacle.second(club);
        });
        home.Create(obstacle.first);
        home.JoinRandom(obstacle.first);
        EXPECT_EQ(home.Heard(), "CreateFailed:MayNotPlay RandomJoinFailed:MayNotPlay")
            << &obstacle - obstacles;
    }

    away.Rules = "other";
    away.Connect();
    away.Create();
    away.JoinRandom();
    EXPECT_EQ(away.Heard(), "Connected CreateFailed:OtherRules RandomJoinFailed:OtherRules");
}

TEST_F(RelayRooms, LineUpsThatShareAnIdAreNotPaired)
{
    const auto rename = [](Club& club) {
        club.User->Players[0]->Id = club.User->Teams[0]->Players[0]->Id = "twin";
    };
    Arrange(home, rename);
    Arrange(away, rename);
    home.Create();
    away.JoinRandom();
    EXPECT_EQ(away.Heard(), "RandomJoinFailed:NoRoomFits");
}

TEST_F(RelayRooms, LeavingIfAloneIsIgnoredOnceTheRoomIsFull)
{
    home.Create();
    home.Create();
    home.Leave(LeaveMode::IfAlone);
    EXPECT_EQ(home.Heard(), "CreatedRoom CreateFailed:InRoomAlready LeftRoom");
    home.Send({.Operation = RelayOperation::RejoinRoom, .Room = home.Room.Name});
    EXPECT_EQ(home.Heard(), "JoinFailed:NotAMember");

    Meet();
    home.Leave(LeaveMode::IfAlone);
    EXPECT_EQ(home.Heard(), "");
}

TEST_F(RelayRooms, ASilentPeerIsInactiveAfterSixSecondsAndGoneThirtyLater)
{
    KickOff();
    Wait(5, {&home});
    EXPECT_EQ(home.Heard(), "");
    Wait(2, {&home});
    EXPECT_EQ(home.Room.PlayersToString(), "#1 (local) (master), #2 (inactive)");
    home.Raise(EventCode::Emote, 2, R"("wave")");
    Wait(20, {&home});
    EXPECT_EQ(away.Listen(), RelayStatus::UnknownPeer);
    away.Rejoin();
    EXPECT_EQ(away.Heard(), "JoinedRoom ResultCode='150' Emote#2");
    Play();
    EXPECT_EQ(home.Room.PlayersToString(), "#1 (local) (master), #2");

    Wait(35, {&away});
    EXPECT_EQ(away.Room.PlayerCount(), 2);
    Wait(2, {&away});
    EXPECT_EQ(away.Room.PlayersToString(), "#2 (local) (master)");
    home.Heard();
    home.Rejoin();
    EXPECT_EQ(home.Heard(), "Connected JoinFailed:NotAMember");
}

TEST_F(RelayRooms, ARejoinFindsTheRoomWhoseNewsWereLost)
{
    home.Create();
    away.JoinRandom();
    away.Rejoin();
    EXPECT_EQ(away.Heard(), "JoinedRoom ResultCode='150'");
    Peer third = NewPeer(3);
    third.Rejoin();
    EXPECT_EQ(third.Heard(), "Connected");
}

TEST_F(RelayRooms, LeavingBeforeBothHaveStartedVoidsTheMatch)
{
    const std::function<void()> ways[] = {[&] { away.Leave(); }, [&] { away.Connect(); },
        [&] { away.LogIn(); },
        [&] {
            Wait(41, {&home, &away});
        }};
    for (const auto& leave : ways) {
        away.Connect();
        Meet();
        home.Plan({}, true);
        Play();
        home.Heard();
        leave();
        EXPECT_EQ(home.Heard(), "RoomChanged ResultCode='152'") << &leave - ways;
        EXPECT_FALSE(home.Record());
        EXPECT_EQ(Results(), " / ");
        home.Leave();
    }
}

TEST_F(RelayRooms, AReservedRoomIsOnlyForTheLastOpponent)
{
    Peer third = NewPeer(3);
    third.Connect();
    const RelayLobby custom{"custom", LobbyType::Filtered};
    const auto reserve = [&](const Peer& guest) {
        away.Send({.Operation = RelayOperation::CreateRoom,
            .Lobby = custom,
            .Properties = RoomProperties{.TemplateId = "duell_100", .ReservedFor = guest.Club},
            .PublishesUserIds = true});
        return away.Heard();
    };
    const auto join = [&](Peer& guest) {
        guest.Heard();
        guest.Send({.Operation = RelayOperation::JoinRandomRoom,
            .Lobby = custom,
            .Filter = RoomFilter{.TemplateId = "duell_100", .ReservedFor = home.Club}});
        return guest.Heard();
    };
    EXPECT_EQ(reserve(home), "CreateFailed:MayNotPlay");
    KickOff();
    home.Leave();
    home.Create();
    EXPECT_EQ(home.Heard(), "LeftRoom CreateFailed:MayNotPlay") << "his match is not decided yet";
    away.Leave();
    for (Peer* const peer : {&home, &away})
        peer->Call("commands", "executeBatch",
            fmt::format(R"([{{"command_name":"collectMatchRewards","result_id":"{}"}}],"")",
                peer->Results().at(0).Id.Value()));
    Hush();

    EXPECT_EQ(reserve(third), "CreateFailed:MayNotPlay");
    EXPECT_EQ(reserve(home), "CreatedRoom");
    EXPECT_EQ(join(third), "RandomJoinFailed:NoRoomFits");
    EXPECT_EQ(join(home), "JoinedRoom ResultCode='150'");
    EXPECT_EQ(home.Room.Players.at(0).UserId, away.Club);
}

TEST_F(RelayRooms, TheDefaultLobbyMakesNoMatchAndItsRoomsLastAnHour)
{
    home.Send(
        {.Operation = RelayOperation::CreateRoom, .Lobby = RelayLobby(), .Properties = RoomProperties()});
    away.Send({.Operation = RelayOperation::JoinRandomRoom, .Lobby = RelayLobby(), .Filter = RoomFilter()});
    home.Raise(EventCode::Notice, 1, R"("ResultCode='151'")");
    home.Raise(EventCode::Emote, 7);
    away.Acknowledges = false;
    EXPECT_EQ(away.Heard(), "JoinedRoom Emote#7");
    EXPECT_FALSE(away.Record());
    for (int i = 0; i < 719; ++i) {
        clock.Advance(5);
        Hush();
    }
    clock.Advance(5);
    EXPECT_EQ(away.Heard(), "LeftRoom");
}

TEST_F(RelayRooms, TheRelaySaysWhetherAnybodyElseIsAbout)
{
    Wait(119, {&home});
    EXPECT_TRUE(home.AreOthersAbout);
    Wait(2, {&home});
    EXPECT_FALSE(home.AreOthersAbout);
    away.Results();
    home.Listen();
    EXPECT_TRUE(home.AreOthersAbout);

    const auto restartAfter = [this](int minutes) {
        clock.Advance(60 * minutes);
        server.reset();
        home.Connect();
    };
    restartAfter(28);
    EXPECT_TRUE(home.AreOthersAbout) << "an idle game takes a minute to find the server again";
    Wait(121, {&home});
    EXPECT_FALSE(home.AreOthersAbout);
    restartAfter(28);
    EXPECT_FALSE(home.AreOthersAbout) << "the other has been away for half an hour";
}

TEST_F(RelayRooms, StrangersAndMalformedRequestsGetNothing)
{
    const std::string connect = R"({"operation":"Connect","link":9})";
    EXPECT_EQ(server->AnswerRelay("", connect).Status, 403);
    EXPECT_EQ(server->AnswerRelay(std::string(64, 'a'), connect).Body, "");
    const std::string create =
        R"({"operation":"CreateRoom","link":1,"properties":{"tid":"duell_100","C1":"KEY"},)"
        R"("lobby":{"type":"Filtered","name":"NAME"}})";
    for (const std::string& body : {std::string("{"), std::string("[]"), std::string("{}"),
             std::string(R"({"operation":77})"), std::string(R"({"operation":"RaiseEvent","link":1})"),
             std::string(R"({"operation":"JoinRoom","link":1,"room":"../a"})"),
             engine::ReplaceAll(create, "KEY", "a' OR '1"),
             engine::ReplaceAll(create, "NAME", std::string(33, 'a'))})
        EXPECT_EQ(home.Post(body).Status, 400) << body;
    EXPECT_EQ(home.Heard(), "");

    home.Connect();
    home.Post(create);
    home.Post(R"({"operation":"Connect","link":1})");
    EXPECT_EQ(home.Heard(), "Connected") << "late requests of an older link change nothing";
    Peer older = home;
    home.LogIn();
    EXPECT_EQ(older.Post(connect).Status, 403);
}

TEST(RelayPeers, FourHundredFitAndNoneKeepsMoreThan256News)
{
    test::TemporaryFolder folder;
    Store store(folder / "clubs.sqlite");
    const GameData data(engine::content::Folder().parent_path() / "data");
    Relay relay(store, data, [](auto&) {});
    for (int64_t club = 0; club <= 400; ++club)
        EXPECT_EQ(relay.Serve(core::MongoId(club), {.Operation = RelayOperation::Connect}).Status,
            club < 400 ? RelayStatus::Ok : RelayStatus::TooManyUsers);

    for (const int64_t club : {0, 1}) {
        for (int i = 0; i < 256 + club; ++i)
            relay.Serve(core::MongoId(club), {.Operation = RelayOperation::JoinRoom, .Room = "nowhere"});
        relay.Advance(0);
    }
    EXPECT_EQ(relay.TakeNews("0", 0).News.size(), 256U);
    EXPECT_EQ(relay.TakeNews("1", 0).Status, RelayStatus::UnknownPeer);
}

}
}
