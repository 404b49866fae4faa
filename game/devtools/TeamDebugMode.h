#pragma once

#include "core/MessageBus.h"
#include "core/Services.h"

#include <string>

namespace match {
class GameKI;
}
namespace match_flow {
class IGameManager;
}

namespace devtools {

// A page of engine::Overlay with shortcuts for the club and the match. The game must have started.
class TeamDebugMode {
public:
    std::string StatLevel; // What is written in the field beside "Set".

    void PrintStaticContent();

    void GrantTeamXp();
    // Returns null outside a match against the computer.
    match::GameKI* Computer() const;
    // Gives StatLevel to all stats of the footballer on the ball; the server hears nothing of it. It does
    // nothing without him, or when that is no possible stat.
    void SetStats();

private:
    core::EnsuredService<core::IMessageBus> _bus;
    core::EnsuredService<match_flow::IGameManager> _games;
};

}
