#pragma once

#include "core/Services.h"
#include "engine/base/Ref.h"
#include "engine/scene/Runtime.h"
#include "model/Templates.h"
#include "model/core/MongoId.h"

#include <functional>

namespace match_flow {
struct VOGame;
}

namespace match {

class Game;

// The few services that matches need, for playing them in a plain loop without a server, a screen or a sound.
// It takes the place of the running game, so there is one at a time. It reads the manifest and the data
// folder.
class EmptyStadium {
public:
    EmptyStadium();
    ~EmptyStadium();

    core::ServiceManager& Services() { return _services; }
    const model::Templates& Templates() const
    {
        return _templates;
    } // The constants and the kinds of matches.

    // Returns the match of that record as that user sees it, not yet started. The match before is cleaned up.
    engine::Ref<Game> NewGame(const engine::Ref<match_flow::VOGame>& record, const core::MongoId& userId);

private:
    void CleanUp();

    engine::ManualClock _clock;
    engine::Runtime _runtime{_clock};
    model::Templates _templates;
    core::ServiceManager _services;
    engine::Ref<Game> _game;
};

// Starts the match if need be, and steps it until the player may plan or it is over. Returns the steps taken.
int PlayUntilPlanning(Game& game);
// Plays a match whose sides have planners to its whistle, and returns the steps taken.
int PlayToEnd(Game& game, const std::function<void()>& afterTurn = {});

}
