#include "RelayFixture.h"

namespace server {
namespace {

using enum online::EventCode;

// Home and away call from this machine, the others from two addresses.
struct RelayFaults : RelayFixture {
    // Lets both search anew. If they meet, both fall silent, which is the fault of neither.
    bool Meet(Peer& host, Peer& guest)
    {
        host.Connect();
        guest.Connect();
        host.Create();
        guest.JoinRandom();
        const bool haveMet = guest.Heard().find("JoinedRoom") != std::string::npos;
        clock.Advance(60);
        return haveMet;
    }

    void CallOff(Peer& culprit, Peer& other)
    {
        other.Connect();
        other.Create(); // The search in which he avoids the last one's address.
        other.Connect();
        culprit.Connect();
        other.Create();
        culprit.JoinRandom();
        culprit.Leave();
        EXPECT_TRUE(other.Heard().ends_with("ResultCode='152'"));
    }

    Peer first = NewPeer(3, "192.0.2.1"), besideFirst = NewPeer(4, "192.0.2.1"),
         second = NewPeer(5, "2001:db8:7::/48"), besideSecond = NewPeer(6, "2001:db8:7::/48");
};

TEST_F(RelayFaults, WhoWentFirstIsAtFaultAndHisAddressIsAvoidedInTheOthersNextSearch)
{
    const auto comeOut = [](Peer& peer) { peer.Raise(GameStart, 1); };
    enum Fault { First, Second, None };
    const struct {
        const char* Name;
        std::function<void()> Happens;
        Fault Whose;
    } cases[] = {
        {"leaves while the other loads", [&] { first.Leave(); }, First},
        {"restarts his game", [&] { second.Connect(); }, Second},
        {"gives up while the other loads",
            [&] {
                comeOut(first);
                second.Raise(EventAck, 1);
                first.Raise(GameConceded, 2);
            },
            First},
        {"falls silent",
            [&] {
                comeOut(first);
                Wait(37, {&first});
            },
            Second},
        {"stays connected, talks, and does not come out",
            [&] {
                comeOut(second);
                first.Raise(Emote, 1, R"("wave")");
                Wait(19, {&first, &second});
                EXPECT_EQ(second.Room.PlayerCount(), 2);
                Wait(1, {&first, &second});
            },
            First},
        {"has more time after a lost connection",
            [&] {
                comeOut(first);
                Wait(10, {&first});
                second.Rejoin();
                Wait(29, {&first, &second});
                EXPECT_EQ(first.Room.PlayerCount(), 2);
                Wait(1, {&first, &second});
            },
            Second},
        {"both are late",
            [&] {
                Wait(20, {&first, &second});
            },
            None},
        {"both fall silent", [&] { Wait(40, {}); }, None},
        {"one is late and the other silent", [&] { Wait(20, {&first}); }, None},
    };
    for (const auto& each : cases) {
        for (Peer* const peer : {&first, &second})
            peer->Connect();
        first.Create();
        second.JoinRandom();
        EXPECT_TRUE(second.Heard().ends_with("ResultCode='150'")) << each.Name;
        first.Heard();
        each.Happens();
        EXPECT_EQ(Meet(first, besideSecond), each.Whose != Second) << each.Name;
        EXPECT_EQ(Meet(besideFirst, second), each.Whose != First) << each.Name;
    }
}

TEST_F(RelayFaults, AfterItsFirstFaultAClubStillFindsTheRoomOfWhomItLeftBehind)
{
    for (const bool isFirst : {true, false}) {
        CallOff(first, second);
        EXPECT_EQ(Meet(second, first), isFirst);
    }
    clock.Advance(3600);
    CallOff(first, second);
    EXPECT_FALSE(Meet(first, second)) << "a silent guest who opens rooms is avoided at once";

    clock.Advance(3600);
    CallOff(first, second);
    clock.Advance(3600);
    EXPECT_TRUE(Meet(first, second)) << "nobody is avoided for longer than an hour";
}

TEST_F(RelayFaults, FourOfAClubOrFiveOfAnAddressKeepItApartForTheRestOfTheHour)
{
    for (int i = 0; i < 3; ++i)
        CallOff(away, home);
    EXPECT_TRUE(Meet(home, away));
    CallOff(away, home);
    EXPECT_FALSE(Meet(home, away));
    EXPECT_FALSE(Meet(away, home));
    EXPECT_TRUE(Meet(home, second)) << "the address of this machine counts as none";

    for (int i = 0; i < 4; ++i)
        CallOff(i < 2 ? first : besideFirst, second);
    Peer thirdThere = NewPeer(7, "192.0.2.1");
    EXPECT_TRUE(Meet(home, thirdThere));
    CallOff(first, second);
    EXPECT_FALSE(Meet(home, thirdThere));
    EXPECT_TRUE(Meet(away, thirdThere)) << "those who are kept apart find each other";

    clock.Advance(3600);
    EXPECT_TRUE(Meet(home, thirdThere));
    EXPECT_TRUE(Meet(home, away));
}

TEST_F(RelayFaults, ClubsThatHaveFinishedAMatchAreKeptApartAfterFiveFaultsAndARematchNever)
{
    const online::RelayLobby custom{"custom", online::LobbyType::Filtered};
    for (const int turns : {0, 1}) {
        Prepare(turns);
        Play();
        away.Leave();
        home.Leave();
        for (const Peer* const peer : {&home, &away})
            Arrange(*peer, [](Club& club) { club.Results.clear(); }); // A waiting result bars the next match.
        for (int i = 0; i < 4; ++i)
            CallOff(away, home);
        EXPECT_EQ(Meet(home, away), turns > 0);
        if (turns > 0) {
            CallOff(away, home);
            EXPECT_FALSE(Meet(home, away));
        }

        home.Connect();
        away.Connect();
        home.Send({.Operation = online::RelayOperation::CreateRoom,
            .Lobby = custom,
            .Properties = online::RoomProperties{.TemplateId = "duell_100", .ReservedFor = away.Club}});
        away.Send({.Operation = online::RelayOperation::JoinRandomRoom,
            .Lobby = custom,
            .Filter = online::RoomFilter{.TemplateId = "duell_100", .ReservedFor = away.Club}});
        EXPECT_EQ(away.Heard(), "Connected JoinedRoom ResultCode='150'");
        Arrange(home, [](Club&) {}); // The server forgets faults when it ends.
    }
}

}
}
