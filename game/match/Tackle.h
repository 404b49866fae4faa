#pragma once

#include "match/actions/GameInput.h"

namespace match {

class Game;

// A duel for the ball. It is decided when it begins, and then shown while all the others stand still. The
// simulator owns it; destroying it gives the pictures back to the physics.
class Tackle {
public:
    Tackle(BasePlayerDataProvider& tackler, BasePlayerDataProvider& holder);
    ~Tackle();
    Tackle(const Tackle&) = delete;
    Tackle& operator=(const Tackle&) = delete;

    bool IsOver() const; // Both animations have ended.
    // The winner has the ball and goes on with his plan; the loser stays where he is.
    void Resolve();

private:
    bool DrawWinner();
    void Stage();

    Game& _game;
    engine::Handle<BasePlayerDataProvider> _tackler, _holder;
    bool _tacklerWins;
    GameInput::Callback _winnerGoesOn;
};

}
