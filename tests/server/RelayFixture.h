#pragma once

#include "engine/base/Clock.h"
#include "engine/base/Files.h"
#include "server/Responder.h"
#include "support/ScriptedPeer.h"
#include "support/TemporaryFolder.h"

#include <fmt/format.h>
#include <gtest/gtest.h>

#include <optional>

namespace server {

// A server whose clock is turned by hand, and two clubs that are connected to its relay.
struct RelayFixture : testing::Test {
    using Peer = test::ScriptedPeer;

    RelayFixture()
    {
        home.Connect();
        away.Connect();
        Hush();
    }

    Responder& Server()
    {
        if (!server)
            server.emplace(folder.Path(), engine::content::Folder().parent_path() / "data", false,
                Beginning::Settled, RelayOptions{&clock, referee});
        return *server;
    }
    Peer NewPeer(int number, std::string_view address = kOwnAddress)
    {
        return {Peer::RoadTo([this]() -> Responder& { return Server(); }, address), number};
    }

    // Changes a club's record while the server is down, and connects both peers anew.
    void Arrange(const Peer& peer, const std::function<void(Club&)>& arrange)
    {
        server.reset();
        {
            Store store(folder / "clubs.sqlite");
            Club club = *store.Load(peer.Club.Value());
            arrange(club);
            store.Save(club);
        }
        home.Connect();
        away.Connect();
        Hush();
    }

    void Hush() // All news so far are forgotten.
    {
        home.Heard();
        away.Heard();
    }

    // Lets the two meet, and returns the record of their match.
    engine::Ref<match_flow::VOGame> Meet(
        const std::string& ofHome = "duell_100", const std::string& ofAway = "")
    {
        home.Create(ofHome);
        away.JoinRandom(ofAway.empty() ? ofHome : ofAway);
        Hush();
        away.Record();
        return home.Record();
    }

    // Lets both follow their scripts for as long as they can. Time passes only as the limit of events asks.
    void Play()
    {
        for (int idle = 0; idle < 3; ++idle) {
            const size_t before = home.Script.size() + away.Script.size();
            clock.Advance(1.0 / 32); // Sums of it are exact, so a deadline is met to the second.
            home.Step();
            away.Step();
            if (home.Script.size() + away.Script.size() < before)
                idle = 0;
        }
    }

    // Meets, and plans so many turns of the match for both.
    test::ScriptedMatch Prepare(size_t turns)
    {
        const test::ScriptedMatch played = test::PlayScripted(*Meet(), turns);
        home.Plan(played.Turns, true);
        away.Plan(played.Turns, false);
        return played;
    }

    // Meets and starts the match; the next event of each side has the id 2.
    void KickOff()
    {
        Meet();
        home.Plan({}, true);
        away.Plan({}, false);
        Play();
        Hush();
    }

    // Only those who are awake make requests meanwhile.
    void Wait(int seconds, std::initializer_list<Peer*> awake)
    {
        for (int i = 0; i < seconds; ++i) {
            clock.Advance(1);
            for (Peer* const peer : awake)
                peer->Step();
        }
    }

    // Returns the waiting results of both: "2:0 / 0:2 left".
    std::string Results()
    {
        const auto of = [](Peer& peer) {
            std::string text;
            for (const match_flow::VOGameReward& result : peer.Results())
                text += fmt::format(
                    "{}:{}{}", result.ScoredGoals, result.OpponentGoals, result.UserLeft ? " left" : "");
            return text;
        };
        const std::string first = of(home);
        return first + " / " + of(away);
    }

    engine::ManualClock clock;
    engine::ClockScope scope{clock};
    test::TemporaryFolder folder;
    std::filesystem::path referee = RefereeProgram();
    std::optional<Responder> server;
    Peer home = NewPeer(1), away = NewPeer(2);
};

}
