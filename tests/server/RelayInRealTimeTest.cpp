#include "engine/base/Files.h"
#include "engine/base/Text.h"
#include "server/Database.h"
#include "server/Server.h"
#include "support/ScriptedPeer.h"
#include "support/ServerProcess.h"

#include <gtest/gtest.h>

#include <atomic>
#include <future>
#include <random>
#include <thread>

namespace server {
namespace {

using namespace std::chrono_literals;
using namespace online;
using Peer = test::ScriptedPeer;

constexpr size_t kTurns = 6;

TEST(HeldRequest, EndsWithNewsOrWithTheNextOneAndLetsOthersBeAnswered)
{
    test::TemporaryFolder folder;
    const Server server({.Folder = folder.Path()});
    Peer peer(Peer::RoadTo(server.Endpoint()), 1);
    peer.Connect();
    peer.Heard();
    std::atomic<int> answered = 0;
    const auto listen = [&] {
        return std::async(std::launch::async, [&answered, copy = peer]() mutable {
            const std::string heard = copy.Heard();
            ++answered;
            return heard;
        });
    };
    std::future<std::string> first = listen(), second = listen();
    while (answered == 0)
        std::this_thread::sleep_for(1ms);
    peer.Create();
    std::string heard = first.get() + second.get();
    if (heard.empty()) // On a busy machine both may have waited in vain.
        heard = peer.Heard();
    EXPECT_EQ(heard, "CreatedRoom");
}

// Returns a copy of the game's data in which a duel has few turns.
std::string ShortDuels(const test::TemporaryFolder& folder)
{
    const std::filesystem::path data = folder / "data", kinds = data / "templates/game.getGameTemplates.json";
    std::filesystem::copy(
        engine::content::Folder().parent_path() / "data", data, std::filesystem::copy_options::recursive);
    engine::WriteFile(kinds,
        engine::ReplaceAll(
            *engine::ReadFile(kinds), R"("game_time": 26)", R"("game_time": )" + std::to_string(kTurns)));
    return data;
}

TEST(KilledServer, LosesNoEventAndDecidesTheMatchOnce)
{
    const test::TemporaryFolder data;
    test::ServerProcess server({"--data", ShortDuels(data)});
    std::atomic<int> requests = 0, reports = 0;
    const Peer::Road counting = [&requests, road = Peer::RoadTo(server.Endpoint)](
                                    auto& path, auto& cookie, auto& body) {
        const Peer::Response response = road(path, cookie, body);
        requests += response.Status == 200;
        return response;
    };
    Peer home(counting, 1), away(counting, 2);
    home.Connect();
    away.Connect();
    home.Create();
    away.JoinRandom();
    for (Peer* const peer : {&home, &away}) {
        peer->Listen();
        ASSERT_TRUE(peer->Record());
    }
    const test::ScriptedMatch played = test::PlayScripted(*home.Record(), kTurns);
    home.Plan(played.Turns, true);
    away.Plan(played.Turns, false);
    const size_t events = home.Script.size();

    std::atomic<int> playing = 2;
    const auto end = std::chrono::steady_clock::now() + 200s;
    const auto play = [&](Peer& peer) {
        const auto goesOn = [&] { return std::chrono::steady_clock::now() < end; };
        while ((!peer.Script.empty() || peer.Received.size() < events) && goesOn()) {
            while (!peer.Step() && peer.Rejoin() != RelayStatus::Ok && goesOn())
                std::this_thread::sleep_for(5ms);
        }
        for (++reports; peer.Results().empty() && goesOn(); std::this_thread::sleep_for(5ms)) {
            peer.Rejoin();
            peer.Acknowledge(); // A kill may have taken the last one, and then the other side waits for it.
            peer.Report();
        }
        --playing;
    };
    std::jthread first(play, std::ref(home)), second(play, std::ref(away));

    std::mt19937 random(std::random_device{}());
    for (int duringVerdict = 0; playing > 0 && duringVerdict < 3; duringVerdict += reports == 2) {
        const int goal = requests + 5 + static_cast<int>(random() % 25);
        while (requests < goal && reports < 2)
            std::this_thread::sleep_for(100us);
        std::this_thread::sleep_for(std::chrono::microseconds(random() % (reports == 2 ? 120'000 : 1000)));
        server.Kill();
        server.Start();
    }
    first.join();
    second.join();

    server.Kill();
    server.Start();
    for (const int side : {0, 1}) {
        const std::vector<match_flow::VOGameReward> results = (side == 0 ? home : away).Results();
        ASSERT_EQ(results.size(), 1U);
        EXPECT_EQ(results[0].ScoredGoals, played.Goals[side]);
        EXPECT_FALSE(results[0].UserLeft);
    }
    server.Kill();
    EXPECT_EQ(Database(server.Folder / "clubs.sqlite").Number("SELECT count(*) FROM online_events"),
        static_cast<int64_t>(2 * events));
}

}
}
