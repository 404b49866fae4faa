#pragma once

#include "app/Launch.h"
#include "core/CoroutineStarter.h"
#include "core/MessageBus.h"
#include "engine/scene/Prefab.h"
#include "model/Club.h"
#include "server/Server.h"
#include "support/Program.h"

#include <gtest/gtest.h>

#include <chrono>
#include <functional>
#include <optional>
#include <string>
#include <thread>
#include <vector>

namespace test {

// The whole game from its start scene on.
class Game : public Program {
public:
    explicit Game(
        const app::Launch& launch, const engine::Prefab& scene = *engine::Prefab::Load("scenes/start"));
    ~Game();

    template <class T>
    core::Service<T> Get() const
    {
        return core::ServiceLocator::Instance()->GetService<T>();
    }

    bool IsReady = false; // all services are initialised
    std::vector<std::string> Popups; // what they say

private:
    std::vector<engine::Subscription> _tokens;
};

// The real network, which holds up the frame while a reply is late by the game's clock. A test turns that
// clock faster than the server can answer, and must not see a time-out because the machine is busy.
std::unique_ptr<net::IHttpTransport> MakePatientTransport();

struct OwnServer {
    std::optional<server::Server> Server;
};

// Turns the clock of the local games' server back to where a new process begins.
void TurnBackServerClock();

// The same with its server inside it, as players start it; ready at once.
class LocalGame : private OwnServer, public Game {
public:
    // The server follows the game's clock, and the next game of a test goes on at the time of the last one.
    LocalGame()
        : LocalGame(MakePatientTransport)
    {
    }
    enum class Run { Normal, Development };
    explicit LocalGame(std::unique_ptr<net::IHttpTransport> (*makeTransport)(), Run run = Run::Normal,
        server::Beginning beginning = server::Beginning::Settled, const std::string& scene = "scenes/start");
    ~LocalGame();

    const model::Club& Club() const;
    // Puts the club where the test needs it, on both sides. The server calls the function too, on its thread.
    void Arrange(std::function<void(model::Club&)> arrange);
    void Save(); // Sends all changes and waits for their answers.
    // Saves, and fails the test when the server's record differs from the game's.
    void ExpectSameOnServer();

    template <class F>
    void RunUntil(F condition)
    {
        for (int i = 0; i < 20'000 && !condition(); ++i) {
            Frames(1, 0.0001);
            std::this_thread::sleep_for(std::chrono::microseconds(200)); // the server's time is real
        }
        EXPECT_TRUE(condition());
    }

private:
    engine::Subscription _sending;
};

}
