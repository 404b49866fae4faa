#pragma once

#include "core/Services.h"
#include "match/GameMessages.h"
#include "match/GameTeam.h"
#include "match/IGameKI.h"
#include "match/Pitch.h"
#include "world/EntityManager.h"
#include "world/GameEntity.h"

#include <array>
#include <memory>
#include <optional>
#include <string>
#include <vector>

namespace app {
class AbstractSequencerState;
}
namespace engine {
class Table;
}
namespace match_flow {
struct VOGame;
struct VOGameTemplate;
}
namespace online {
class IRelayEventManager;
}

namespace match {

class BallBehaviourModule;
class GamePieces;
class GamePresenter;
class GameSequences;
class GameSimulator;
class GameXpManager;
class GoalBehaviourModule;

using Footballers = std::vector<engine::Handle<BasePlayerDataProvider>>;

// One of the two sides as this program sees them.
enum class Side { User, Opponent };

// What is kept of an executed turn. With the record of the match, these play it again bit for bit.
struct TurnRecord {
    std::string HomeActions, AwayActions; // As WriteActions gives them.
    uint64_t DrawsAtStart = 0; // The computer opponent draws while it plans.
    // These are taken when all has come to rest.
    int Steps = 0;
    uint64_t Draws = 0;
    uint64_t Hash = 0;

    bool operator==(const TurnRecord&) const = default;
    static const engine::Table kTable;
};

// What a kind of match adds to the start sequence.
struct StartStates {
    std::vector<engine::Ref<app::AbstractSequencerState>> BeforeLevel, AfterPieces;
};

// One match: two sides of six, played in turns that both plan at the same time. Update is its only clock, so
// it plays the same with frames and pictures as in a plain loop. It is held by Ref: by the game manager until
// the whistle, then by whoever shows the result. The tutorial and a replay derive from it. See docs/match.md.
class Game : public engine::Living, public std::enable_shared_from_this<Game> {
public:
    // Throws ArgumentError for a record, or for footballers' animations, that cannot be played. Of the
    // services it needs the bus, the constants, the animations, the factories and the instance manager; it
    // does without those that only show or sound.
    Game(core::ServiceManager& services, engine::Ref<match_flow::VOGame> record,
        engine::Ref<match_flow::VOGameTemplate> gameTemplate, const core::MongoId& userId);
    ~Game() override;

    // Lets a planner play a side. Without one, the user's side is played by hand, and the opponent's plans
    // come from the relay or, offline, stay empty.
    void SetPlanner(Side side, engine::Ref<IGameKI> planner);
    const engine::Ref<IGameKI>& OpponentPlanner() const { return _opponentPlanner; }

    virtual void Start();
    virtual void Update(); // One fixed step.
    // Removes the match from the world. It may be called at any time, and more than once.
    virtual void CleanUp();

    const engine::Ref<match_flow::VOGame>& Record() const { return _record; }
    const engine::Ref<match_flow::VOGameTemplate>& GameTemplate() const { return _template; }
    const core::MongoId& Id() const;
    bool IsOffline() const;
    // In the tutorial no kick strays, nobody tackles, no keeper catches, and the view is held in place.
    virtual bool IsTutorial() const { return false; }
    bool IsStarted() const { return _started; }
    bool IsInitialized() const { return _initialized; } // The pieces stand on the pitch.
    bool IsEnded() const { return static_cast<bool>(_result); }
    bool IsCleanedUp() const { return _cleanedUp; }
    const engine::Ref<match_flow::GameResult>& Result() const { return _result; } // Empty until the end.
    const std::vector<TurnRecord>& History() const { return _history; } // The turns that have ended.

    // The sides.
    const std::array<engine::Ref<GameTeam>, 2>& GetTeams() const { return _teams; } // Home first.
    GameTeam& UserTeam() const { return *_teams[_userIndex]; }
    GameTeam& OpponentTeam() const { return *_teams[1 - _userIndex]; }
    GameTeam& OtherTeam(const GameTeam& team) const { return *_teams[team.IsHomeTeam ? 1 : 0]; }

    // The pieces, in the order that every rule follows: ball, home side, away side, home goal, away goal.
    const world::Entities& GetEntities() const;
    const Footballers& GetFootballers() const;
    const Footballers& GetEntitesForTeam(const GameTeam& team) const;
    engine::Handle<BasePlayerDataProvider> GetPlayer(const core::MongoId& playerId) const; // Null if none.
    engine::Handle<BallBehaviourModule> GetBall() const; // Null before the start and after the clean-up.
    GoalBehaviourModule& GetGoalForTeam(const GameTeam& team) const; // The goal that it defends.
    uint64_t GetEntitiesHashCode() const;

    engine::Handle<BasePlayerDataProvider> GetPlayerWithBallPossession() const { return _ballHolder; }
    void ChangeBallPossession(engine::Handle<BasePlayerDataProvider> toPlayer);

    // The turn.
    int CurrentTurn() const { return _turn; } // 0 before the first one.
    bool HasFlag(TurnFlags anyOf) const { return HasAny(_flags, anyOf); }
    bool TurnActive() const { return HasFlag(TurnFlags::TurnActive) && !IsOver(); }
    bool IsInterrupted() const; // A goal, a throw-in or a save decides who gets the ball.
    virtual int TurnTime() const; // Seconds; 0 means no limit.
    float SecondsLeft() const; // Of the planning, by the match's own clock.
    void SetTurnFlag(TurnFlags flag);
    void UnsetTurnFlag(TurnFlags flag);
    virtual void EndOwnTurn();
    void ConcedeGame(Side whoGivesUp);

    // What the relay reports of the opponent. It holds back the events of a turn until that turn has begun
    // here.
    void SetOpponentReadyForStart();
    bool IsOpponentReadyToStart() const { return _opponentReadyForStart; }
    void EndOpponentTurn();
    // Takes his plan as text. A plan that breaks the rules loses him the match.
    void ReceiveOpponentActions(std::string_view text);
    void SetReadyForNextTurn(Side side);
    // He loses as soon as a turn needs a plan of his. One that has both is played out: it may be the last.
    void NoteOpponentLeft() { _hasOpponentLeft = true; }

    // What the pieces report.
    virtual void GoalConceded(GameTeam& team);
    void BallOutOfPlay(engine::Handle<BasePlayerDataProvider> actuatingPlayer, FixedVector2 throwInPosition);

    // The parts of the match.
    core::IMessageBus& Bus() const { return *_bus; }
    match::Pitch& Pitch() const { return *_pitch; }
    GamePieces& Pieces() const { return *_pieces; }
    GameSimulator& Simulator() const { return *_simulator; }
    GameXpManager& XpManager() const { return *_xpManager; }
    GamePresenter& Presenter() const { return *_presenter; }

protected:
    virtual StartStates OwnStartStates() { return {}; }
    virtual void OnStartSequenceCompleted(); // The pieces stand on the pitch.
    virtual void OnGameStarts(); // The pitch has faded in.
    virtual void StartTurn();
    virtual void ForceEndTurn() { EndOwnTurn(); } // The time of planning is over.
    virtual void OnGoalSequenceCompleted();
    virtual void FocusBall(bool track);
    virtual void EndGame(std::optional<Side> conceding);
    virtual void PlayEndGameSequence();

    bool IsOver() const { return IsEnded() || _cleanedUp; }

private:
    void FinalizeGameStart();
    void LetPassFollow();
    void SendCurrentTurnAndExecute();
    void CheckTurnExecution();
    void CheckTurnEnd();
    void CloseTurnRecord();
    void StartNextTurn();
    void StopPlay();

    core::Service<core::IMessageBus> _bus;
    core::Service<online::IRelayEventManager> _relay; // Empty in an offline match.
    engine::Ref<match_flow::VOGame> _record;
    engine::Ref<match_flow::VOGameTemplate> _template;
    std::array<engine::Ref<GameTeam>, 2> _teams;
    size_t _userIndex = 0;
    engine::Ref<IGameKI> _userPlanner, _opponentPlanner;

    std::unique_ptr<match::Pitch> _pitch;
    std::unique_ptr<GamePresenter> _presenter;
    std::unique_ptr<GamePieces> _pieces;
    std::unique_ptr<GameSimulator> _simulator;
    std::unique_ptr<GameXpManager> _xpManager;
    std::unique_ptr<GameSequences> _sequences;

    bool _started = false, _initialized = false, _opponentReadyForStart = false, _cleanedUp = false;
    bool _hasOpponentLeft = false;
    engine::Ref<match_flow::GameResult> _result;
    std::vector<TurnRecord> _history;

    int _turn = 0;
    TurnFlags _flags = TurnFlags::None;
    std::optional<Actions> _userActions, _opponentActions; // Are kept until their execution begins.
    std::optional<TurnRecord> _executedTurn; // From the start of the execution to the end of the turn.
    int _planningStepsLeft = 0;
    engine::Handle<BasePlayerDataProvider> _ballHolder, _lastBallHolder;
};

}
