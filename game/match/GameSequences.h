#pragma once

#include "core/Services.h"
#include "engine/base/Handle.h"
#include "engine/base/Ref.h"
#include "match/GameExtensions.h"

#include <functional>
#include <string>
#include <vector>

namespace app {
class AbstractSequencerState;
class SequenceMachine;
}
namespace core {
class ICoroutineStarter;
}
namespace park_view {
class ILevelLoader;
}

namespace match {

class BasePlayerDataProvider;
class Game;
struct GameTeam;
struct StartStates;

// The staged moments of a match, of which one runs at a time. They count the match's steps. Only the loading
// of the level waits for frames, and without a level loader it is left out. The match owns this.
class GameSequences {
public:
    using Callback = std::function<void()>;

    GameSequences(Game& game, core::ServiceManager& services);

    // Loads the level and puts the pieces on it, behind the window that is open.
    void RunStart(const StartStates& own, Callback onComplete);
    // Fades from that window to the pitch.
    void RunStartCompletion(Callback onComplete);
    // The scorer is null after an own goal.
    void RunGoal(GameTeam& scoringTeam, engine::Handle<BasePlayerDataProvider> scorer, Callback onComplete);
    void RunBallOut(GameTeam& throwingTeam, FixedVector2 position, Callback onComplete);

    void Step();
    // Ends the running sequence without its callback, and takes away what it has put over the picture.
    void Stop();
    void ClearLevel();

private:
    void Run(
        std::vector<engine::Ref<app::AbstractSequencerState>> states, std::string tag, Callback onComplete);
    void PlayGoalAnimation(const GameTeam& scoringTeam, engine::Handle<BasePlayerDataProvider> scorer) const;
    void ShowLoadingIndicator(bool shown);

    Game& _game;
    core::Service<park_view::ILevelLoader> _levels;
    core::Service<core::ICoroutineStarter> _routines;
    engine::Ref<app::SequenceMachine> _running;
    bool _showsLoadingIndicator = false;
};

}
