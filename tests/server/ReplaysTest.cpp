#include "RelayFixture.h"
#include "engine/base/Json.h"
#include "model/match_flow/VOReplay.h"
#include "server/Store.h"

namespace server {
namespace {

using match_flow::VOReplay;
using online::EventCode;

struct StoredReplays : RelayFixture {
    static std::vector<VOReplay> List(Peer& peer)
    {
        return engine::FromJson<std::vector<VOReplay>>(peer.Call("relay", "getReplayListForUser"));
    }

    static engine::Ref<VOReplay> Fetch(Peer& peer, const core::MongoId& id)
    {
        return engine::FromJson<engine::Ref<VOReplay>>(
            peer.Call("relay", "getReplayById", engine::ToJson(id)));
    }

    // Plays so many turns in which nobody moves; then the guest gives up. Returns the id of the match.
    core::MongoId PlayAndGiveUp(Peer& guest, int turns)
    {
        for (Peer* const peer : {&home, &guest})
            peer->Connect();
        home.Create();
        guest.JoinRandom();
        home.Heard();
        guest.Heard();
        const core::MongoId id = home.Record()->Id;
        const std::vector<online::TurnPlans> plans(turns, {"[]", "[]"});
        home.Plan(plans, true);
        guest.Plan(plans, false);
        for (int step = 0; step < 8 * (turns + 1); ++step) {
            clock.Advance(0.125);
            home.Step();
            guest.Step();
        }
        guest.Raise(EventCode::GameConceded, 2 * turns + 2);
        guest.Leave();
        home.Leave();
        for (const Peer* const peer : {&home, &guest})
            Arrange(*peer, [](Club& club) { club.Results.clear(); }); // A waiting result bars the next match.
        return id;
    }

    int64_t Count(const char* sql)
    {
        server.reset();
        return Store(folder / "clubs.sqlite").Tables().Number(sql);
    }
};

TEST_F(StoredReplays, AreGivenToTheirClubsAloneAndOnlyAfterTheVerdict)
{
    const test::ScriptedMatch played = Prepare(2);
    Play();
    home.Raise(EventCode::TurnFinished, 6, "3");
    away.Raise(EventCode::TurnFinished, 6, "3");
    Play();
    home.Raise(EventCode::TurnExecute, 7, R"("[]")"); // The relay holds it back.
    EXPECT_TRUE(List(away).empty());
    EXPECT_FALSE(Fetch(away, away.GameId));

    away.Raise(EventCode::GameConceded, 7);
    away.Leave();
    home.Leave();
    server.reset();
    for (Peer* const peer : {&home, &away}) {
        const std::vector<VOReplay> list = List(*peer);
        ASSERT_EQ(list.size(), 1U);
        EXPECT_TRUE(list[0].Events.empty());
        EXPECT_NEAR(list[0].StartTime, clock.UnixMilliseconds() / 1000, 5);
        const engine::Ref<VOReplay> replay = Fetch(*peer, list[0].Id);
        EXPECT_EQ(replay->Events.size(), 14U);
        EXPECT_EQ(online::PlansOfTurns(*replay, replay->Events), played.Turns);
    }

    Peer stranger = NewPeer(3);
    EXPECT_TRUE(List(stranger).empty());
    EXPECT_FALSE(Fetch(stranger, home.GameId));
    for (const char* const noId : {"", "null", "7", "{}", R"("")", R"("' OR 1 --")"})
        EXPECT_EQ(home.Call("relay", "getReplayById", noId), "null") << noId;

    Count("UPDATE online_events SET content = hex(randomblob(262144)) WHERE number = 1");
    EXPECT_EQ(List(home).size(), 1U);
    EXPECT_FALSE(Fetch(home, home.GameId)) << "it is larger than a match may be";

    Count("UPDATE online_matches SET rules = 'older'");
    EXPECT_TRUE(List(home).empty());
    EXPECT_FALSE(Fetch(home, home.GameId));
}

TEST_F(StoredReplays, StayWhileTheyAreAmongTheNewestOfEitherClub)
{
    Peer rare = NewPeer(3);
    const core::MongoId ofRare = PlayAndGiveUp(rare, 1), oldest = PlayAndGiveUp(away, 1);
    // Copies spare the test eighteen more matches.
    for (int copy = 0; copy < match_flow::kReplaysOfClub - 2; ++copy) {
        Count("INSERT INTO online_matches (id, home, away, rules, since, record, decided, played) SELECT "
              "'copy' || number, home, away, rules, since, record, 1, 1 FROM online_matches "
              "ORDER BY number DESC LIMIT 1");
    }
    Count("INSERT OR IGNORE INTO online_states SELECT id, (SELECT state FROM online_states) "
          "FROM online_matches");
    PlayAndGiveUp(away, 1);
    const core::MongoId withoutTurn = PlayAndGiveUp(away, 0);
    EXPECT_FALSE(Fetch(home, withoutTurn));
    EXPECT_TRUE(Fetch(home, oldest));

    const core::MongoId newest = PlayAndGiveUp(away, 1);
    EXPECT_FALSE(Fetch(home, oldest));
    EXPECT_TRUE(Fetch(rare, ofRare));
    ASSERT_EQ(std::ssize(List(home)), match_flow::kReplaysOfClub);
    EXPECT_EQ(List(home).front().Id, newest);
    EXPECT_EQ(Count("SELECT count(*) FROM online_matches"), match_flow::kReplaysOfClub + 1);
    EXPECT_EQ(Count("SELECT count(DISTINCT game) FROM online_events"), 3);
}

}
}
