#pragma once

#include "core/MessageBus.h"
#include "engine/base/Ref.h"
#include "engine/scene/Routine.h"

#include <string>
#include <vector>

namespace match {
class Game;
}

namespace devtools {

// Plays online duels without end, each of which the room's master client gives up in its first turn. It runs
// from its construction until it is stopped, fails or goes. The game must have started.
class MatchmakingTest {
public:
    MatchmakingTest();
    ~MatchmakingTest() { _routine.Stop(); }
    MatchmakingTest(const MatchmakingTest&) = delete;
    MatchmakingTest& operator=(const MatchmakingTest&) = delete;

    // Gives up a search, and lets the computer step in again. A match that has begun goes on.
    void Stop();
    std::string Status() const; // Returns a line for the page.

private:
    engine::Routine TestMatchmaking();
    engine::Routine MendLineup();
    engine::Routine PlayOnce();
    void End(const std::string& reason);
    void ClosePopup() const;

    core::EnsuredService<core::IMessageBus> _bus;
    std::vector<engine::Subscription> _tokens;
    engine::RoutineHandle _routine;
    std::string _ending; // why it has ended; empty while it runs
    int _matches = 0; // whose results are collected

    // These tell how far the current match has come.
    bool _turnStarted = false, _rewardsGranted = false;
    engine::Ref<match::Game> _endedGame;
};

}
