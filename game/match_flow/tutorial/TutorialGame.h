#pragma once

#include "engine/scene/Routine.h"
#include "match/Game.h"
#include "match_flow/tutorial/TutorialMessages.h"

#include <optional>
#include <vector>

namespace core {
class ICoroutineStarter;
}
namespace match {
class PlayerMoveInput;
}
namespace world {
class IInputManager;
}

namespace match_flow {

class DragEffect;
class IGameManager;
class TutorialCircleScript;

// The lesson that a new club plays before anything else. In turn 1 two footballers run into their circles and
// one passes to the other, who in turn 2 runs and scores. It has no clock and no result, stores nothing, and
// leads on to the first match. It needs the whole start scene. See docs/tutorial.md.
class TutorialGame final : public match::Game {
public:
    using Footballer = match::BasePlayerDataProvider;
    using FixedVector2 = engine::FixedVector2;

    TutorialGame(core::ServiceManager& services, engine::Ref<VOGame> record,
        engine::Ref<VOGameTemplate> gameTemplate, const core::MongoId& userId);
    ~TutorialGame() override;

    // Returns null for a piece of any other match.
    static TutorialGame* Of(const Footballer& piece);

    bool IsTutorial() const override { return true; }
    int TurnTime() const override { return 0; }
    void Start() override;
    void Update() override;
    void EndOwnTurn() override; // Refuses any plan but the lesson's.
    void CleanUp() override;

    bool CheckTutorialSteps() const; // Returns whether the plan is the one that the lesson asks for.
    // Returns whether the line of a kick passes near the target, and the kick is not much too short. With
    // `equalizeY` only the sideways miss counts.
    static bool ValidateIfTargetWillBeHit(FixedVector2 playerPos, FixedVector2 shotTarget,
        FixedVector2 targetPos, engine::Fixed targetRadius, bool equalizeY);
    bool CanPlayerMove(const Footballer& player) const; // He cannot while his ghost stands in his circle.

    // The gestures of planning tell these. The pointer is a place on the grass.
    void StopDemonstration();
    // A run that counts is moved to the centre of its circle.
    void SnapRun(match::PlayerMoveInput& run, FixedVector2 pointer);
    // Returns the lesson's point for a kick that counts, and otherwise nothing.
    std::optional<FixedVector2> SnapKick(Footballer& from, FixedVector2 target, FixedVector2 pointer) const;
    void OnPlanTakenBack() { StartHintRoutine(Repeat::Yes); }

private:
    enum class Repeat { No, Yes };

    // The kick that the open turn teaches.
    struct Kick {
        engine::Handle<Footballer> Kicker;
        FixedVector2 Point;
        engine::Fixed Radius;
        bool IsShot = false;
    };

    match::StartStates OwnStartStates() override;
    void StartTurn() override;
    void OnGoalSequenceCompleted() override;
    void FocusBall(bool) override { }
    void EndGame(std::optional<match::Side> conceding) override;

    engine::Handle<Footballer> FieldPlayer(size_t number) const; // The first is 1.
    Kick KickOfTurn() const;
    engine::Handle<TutorialCircleScript> CircleOf(const Footballer& footballer) const; // Null without one.
    engine::Handle<TutorialCircleScript> FirstEmptyCircle() const;

    void ActivateUiStep(TutorialStep step, int subStep = 0);
    void OnUiDeactivated(TutorialStep step);
    void OnInputModeChanged();
    void StartHintRoutine(Repeat repeat);
    void StopHints();
    engine::Routine ShowHint(Repeat repeat);
    void Demonstrate();
    void StartEffect(engine::Ref<DragEffect> effect, const char* textKey);

    void EndLesson();
    void GoToFirstMatch();
    void GoToClub();

    core::Service<IGameManager> _games;
    core::Service<world::IInputManager> _input;
    core::Service<core::ICoroutineStarter> _routines;
    std::vector<engine::Subscription> _tokens;
    engine::RoutineHandle _hintRoutine;
    engine::Ref<DragEffect> _helpingHand;
    TutorialStep _lastShownUiStep = TutorialStep::None; // the last one that was finished
    bool _isAdvisorSpeaking = false; // A step waits for a press, and no hand may move meanwhile.
    bool _gameEnded = false; // The goal has been scored.
    bool _hasGoneAstray = false; // A turn has ended otherwise than it should.
};

}
