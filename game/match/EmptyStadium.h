#pragma once

#include "core/Services.h"
#include "engine/base/Ref.h"
#include "engine/scene/Runtime.h"
#include "model/Templates.h"
#include "model/core/MongoId.h"

#include <functional>
#include <vector>

namespace match_flow {
struct VOGame;
}

namespace match {

class Game;
struct TurnRecord;

// The few services that matches need, for playing them in a plain loop without a server, a screen or a sound.
// It takes the place of the running game, so there is one at a time. It reads the manifest and the data
// folder.
class EmptyStadium {
public:
    EmptyStadium();
    ~EmptyStadium();

    core::ServiceManager& Services() { return _services; }
    // Only the constants and the kinds of matches are filled.
    const model::Templates& Templates() const { return _templates; }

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
// Plays a new match through the saved turns, and throws at the first one that ends otherwise than it did. If
// the match is not over then, it waits for the next plans and has no planners.
void PlayAgain(Game& game, const std::vector<TurnRecord>& turns, const std::function<void()>& afterTurn = {});

}
