#pragma once

#include "engine/physics/PhysicsWorld.h"
#include "match/actions/BallInput.h"

#include <memory>
#include <optional>

namespace park {
class AgentGroup;
}

namespace match {

class BallBehaviourModule;
class Game;
class PhysicsListenerModule;
class Tackle;

// Executes the turns of a match: it starts both plans from the same state, steps agents and physics, rules on
// touches of the ball, and finds when all has come to rest. The match owns it.
class GameSimulator {
public:
    // No execution lasts longer than a minute.
    static constexpr int kMostSteps = 3000;

    explicit GameSimulator(Game& game);
    ~GameSimulator();

    void Init(); // The pieces must stand on the pitch.
    // Stops everybody, and leaves the stepping of the agents to their renderer.
    void Deinit();

    // Planning turns footballers and their ball. These two keep that out of the execution.
    void SaveTurnStart();
    void RestoreTurnStart();

    Actions GetUserActions() const; // Returns what is planned on the user's footballers.
    void CalculateAndExecuteActions(const Actions& home, const Actions& away);
    void Step(); // Runs in each fixed step, also while nothing is executed.
    int StepsOfTurn() const { return _steps; }
    bool ExecutingTackles() const { return _tackle != nullptr; }
    // Ends all runs, kicks and chains without their callbacks. A keeper who dives finishes his dive.
    void DropActions();

    // What the pieces report.
    void ReleaseBall(BasePlayerDataProvider& kicker, ActiveBallInput kind, FixedVector2 target);
    void TriggerBallTouched(BasePlayerDataProvider& toucher);
    void TriggerTackle(BasePlayerDataProvider& tacklingPlayer, BasePlayerDataProvider& tackledPlayer);

private:
    void Intercept(BasePlayerDataProvider& toucher);
    void Dive(BasePlayerDataProvider& keeper, Fixed draw);
    void Save(BasePlayerDataProvider& keeper);

    void OnDeactivatedBall();
    void RescueForgottenBall();
    bool FixPlayerClumps();
    void BreakOff();
    void EndExecution();

    Game& _game;
    engine::Handle<BallBehaviourModule> _ball;
    std::vector<engine::Handle<PhysicsListenerModule>> _physicsListeners;
    std::unique_ptr<park::AgentGroup> _agents;
    engine::PhysicsWorld::State _turnStart;
    std::unique_ptr<Tackle> _tackle; // While there is one, the physics stands still.

    int _steps = 0;
    int _clumpFixingIteration = 0;
    std::optional<FixedVector2> _looseBallAtStart;
    int _turnsWithoutTouch = 0;
};

}
