#pragma once

#include "match/Game.h"

namespace park {
class IFactoryManager;
class IInstanceManager;
}

namespace match {

// The entities of one match. It makes them, gives them their bodies, puts them in their places and takes them
// out of the world again. The match owns it; the entity manager of the grounds owns the entities.
class GamePieces {
public:
    GamePieces(Game& game, core::ServiceManager& services);

    // Both sides stand in their formations, and the ball lies at the feet of a home footballer.
    void Create();
    // The same after a goal, with the ball at the side that kicks off.
    void ResetTeams(const GameTeam& kickingOff);
    // The nearest field player of the side stands on the nearer touch line with the ball.
    void ThrowIn(const GameTeam& team, FixedVector2 position);
    void RemoveAll();
    // When the game ends, the grounds may take their entities away before the match is cleaned up.
    void ForgetIfGone();

    // Ghosts are entities without bodies, and belong to the action that previews them.
    engine::Handle<BasePlayerDataProvider> AddGhost(
        const BasePlayerDataProvider& of, FixedVector2 position, bool isPicture = false);
    engine::Handle<world::GameEntity> AddGhostBall(FixedVector2 position);
    void RemoveGhost(engine::Handle<world::GameEntity> ghost); // A null one is passed over.

private:
    friend class Game;

    FixedVector2 DrawBallPosition(const GameTeam& team) const;
    void Add(const engine::Ref<world::GameEntity>& entity, FixedVector2 position, Fixed rotation);
    void AddPiece(const engine::Ref<world::GameEntity>& entity, FixedVector2 position, Fixed rotation);

    Game& _game;
    core::Service<park::IFactoryManager> _factories;
    core::Service<park::IInstanceManager> _instances;

    world::Entities _entities, _ghosts;
    engine::Handle<BallBehaviourModule> _ball;
    Footballers _footballers;
    // These two have the home side first.
    std::array<Footballers, 2> _sides;
    std::array<engine::Handle<GoalBehaviourModule>, 2> _goals;
};

}
