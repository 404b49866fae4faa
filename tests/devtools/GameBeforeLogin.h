/*
 * Brings a game to the point before anybody has logged in, with its own server and a simulated
 * hand. OwnServer is the first base, so it is built before Game and destroyed after it. The
 * constructor returns when the game is ready or the overlay is shown.
 */
#pragma once

#include "engine/base/Files.h"
#include "support/Developer.h"
#include "support/Game.h"

#include <string>

namespace test {

// A game whose configuration asks for the login picker, with a server of its own. The next one in a test
// finds the clubs of the last.
class GameBeforeLogin : private OwnServer, public Game {
public:
    // Game and server have separate switches, so a test can let them differ.
    struct Setup {
        bool ListsServer = false;
        bool IsGameForDevelopers = true, IsServerForDevelopers = true;
    };

    explicit GameBeforeLogin(const Setup& setup)
        : Game({.IsDevelopment = setup.IsGameForDevelopers,
            .StartServer =
                [this, setup] {
                    // Static, so it outlives this object, and the next game in the process goes on
                    // with the same time.
                    static engine::ManualClock clock;
                    Server.emplace(server::Options{.Folder = engine::DataFolder() / "server",
                        .IsDevelopment = setup.IsServerForDevelopers,
                        .Clock = &clock,
                        .Beginning = server::Beginning::Settled});
                    return Server->Endpoint();
                },
            .MakeTransport = MakePatientTransport,
            .Configuration = std::string("<config><maxRetries>3</maxRetries><timeout>20</timeout>")
                + "<maxTimeout>30</maxTimeout><debug><showlogin>true</showlogin><livesupport>"
                + (setup.ListsServer ? "true" : "false") + "</livesupport></debug></config>"})
    {
        RunUntil(
            [this] { return IsReady || (engine::Overlay::Find() && engine::Overlay::Find()->IsShown()); });
        // Gives the overlay two more frames to be drawn.
        Frames(2);
    }

    void RunUntil(const std::function<bool()>& condition)
    {
        // Gives up after 3,000 steps of 0.1 s, which are 300 s of game time, and reports a failure
        // instead of hanging.
        for (int i = 0; i < 3000 && !condition(); ++i)
            Frames(1, 0.1);
        EXPECT_TRUE(condition());
    }

    // Must stand before Developer, which is built from it.
    test::Hand Hand{*this};
    test::Developer Developer{*this, Hand};
};

}
