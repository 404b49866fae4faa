#pragma once

#include "app/Bootstrap.h"
#include "core/MessageBus.h"
#include "engine/scene/Prefab.h"
#include "server/Server.h"
#include "support/Program.h"

#include <gtest/gtest.h>

#include <chrono>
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

struct OwnServer {
    std::optional<server::Server> Server;
};

// The same with its server inside it, as players start it; ready at once.
class LocalGame : private OwnServer, public Game {
public:
    LocalGame();

    template <class F>
    void RunUntil(F condition)
    {
        for (int i = 0; i < 20'000 && !condition(); ++i) {
            Frames(1, 0.0001);
            std::this_thread::sleep_for(std::chrono::microseconds(200)); // the server's time is real
        }
        EXPECT_TRUE(condition());
    }
};

}
