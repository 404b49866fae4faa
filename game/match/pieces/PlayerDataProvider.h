#pragma once

#include "match/Game.h"
#include "match/actions/GameInput.h"
#include "match/pieces/FixedPointPositionModule.h"
#include "model/club/VOPlayer.h"
#include "park_view/entities/VisualState.h"

#include <optional>

namespace match {

class BasePlayerBehaviourModule;

// What a footballer's entity is made from.
struct VOPlayerData {
    engine::Ref<club::VOPlayer> Player;
    engine::Ref<GameTeam> Team;
    bool IsGhost = false; // He stands at the end of a planned run.
    engine::Handle<match::Game> Game;
    bool IsPicture = false; // The ghost of a demonstration takes no press and has no pin.
};

inline constexpr int kMaxStat = 10;

// Returns 0 for a stat that he does not have.
int StatOf(const club::VOPlayer& player, club::PlayerStat stat);

// How the player takes hold of a footballer or of his ghost.
enum class Gesture { Hold, DragBall };

// What a gesture is going to plan. It ends with `Player->SetInput` or with `Player->CancelPlanning`.
struct PlanRequest {
    engine::Handle<BasePlayerDataProvider> Player; // A ghost, when the kick starts at the end of a run.
    bool MovePlayer = false; // The gesture may plan a run; otherwise it plans a kick.
    bool HasBallPossession = false;
    bool InsertInputAsFirst = false;
};

// A footballer in a match, or his ghost: who he is, whether he has the ball, and his plan for this turn. What
// is planned on a ghost is kept by the real footballer.
class BasePlayerDataProvider final : public world::IGameEntityModule, public park_view::IVisualStateProvider {
public:
    enum class Insert { Last, First };

    BasePlayerDataProvider(const VOPlayerData& data, engine::Handle<FixedPointPositionModule> position);

    const VOPlayerData& Data() const { return _data; }
    // Lets the piece play with other stats. The match's record keeps the footballer that it came with.
    void ReplacePlayer(engine::Ref<club::VOPlayer> player) { _data.Player = std::move(player); }
    match::Game& Game() const { return *_data.Game; }
    GameTeam& Team() const { return *_data.Team; }
    const core::MongoId& Id() const { return _data.Player->Id; }
    int Stat(club::PlayerStat stat) const { return StatOf(*_data.Player, stat); }
    bool IsGoalkeeper() const { return _data.Player->PlayerType == club::PlayerType::Goalkeeper; }
    bool IsOwn() const; // He plays for the user's side.

    FixedPointPositionModule& Transform() const { return *_positionModule; }
    FixedVector2 Position() const { return _positionModule->Position(); }
    BasePlayerBehaviourModule& PhysicsModule() const;

    BasePlayerDataProvider& Real(); // Returns himself, or the footballer whose ghost this is.
    engine::Handle<BasePlayerDataProvider> GetGhost() const; // Null without a previewed run.
    FixedVector2 PlannedPosition() const; // Where his planned run ends, or else where he stands.

    bool HoldsBall() const;
    // The same for a field player, but never true for a keeper, whom the ball does not slow down.
    bool HasBallPossession() const { return HoldsBall() && !IsGoalkeeper(); }
    void PossessionChanged(bool hasPossession);

    // Selecting one footballer deselects all others.
    bool Selected() const { return _selected; }
    void SetSelected(bool selected);
    // OnStateChanged tells that his selection, his plan or his possession may have changed.
    bool HasVisualState(const std::string& state) const override { return state == "selected" && _selected; }

    // Returns the plan; empty when there is none.
    const engine::Ref<ChainInput>& GetInput() const { return _turnInput; }
    bool KicksFirst() const { return IsKickAt(0); }
    // Adds a step. A keeper's pass that is too short is refused.
    void SetInput(const engine::Ref<GameInput>& input, Insert insert = Insert::Last);
    // Replaces the plan, and neither touches a preview nor tells anybody.
    void UpdateInput(const engine::Ref<ChainInput>& input) { _turnInput = input; }
    void RemoveInput();
    void ResetAndRemoveInput();

    // Takes back the steps that the gesture replaces and selects him. Returns nothing, and changes nothing,
    // for an opponent or outside the time of planning.
    std::optional<PlanRequest> BeginPlanning(Gesture gesture);
    // Gives back the plan as it was before BeginPlanning.
    void CancelPlanning();
    // A tap on him or his ghost takes back his run, and a kick that was to follow it.
    void TakeBackRun();
    // A tap on the ball over him or his ghost takes back the kick from there. Returns whether there was one.
    bool TakeBackKick();

    // A keeper who holds the ball at the start of two turns in a row has to play it.
    bool MustPlayBall() const;
    // Plans his longest pass straight up the pitch, if he must play the ball and has no plan. The player may
    // replace that pass, but not take it back.
    void TryForcingPassInput();

    void OnTurnStarted();
    void Dispose() override { _deselection.End(); }

private:
    bool MayPlan() const;
    size_t StepCount() const { return _turnInput ? _turnInput->Inputs().size() : 0; }
    bool IsKickAt(size_t step) const;
    PlanRequest BeginOnGhost(Gesture gesture, BasePlayerDataProvider& ghost);
    PlanRequest BeginOnFootballer(Gesture gesture);
    PlanRequest RunRequest();
    void VisualStateChanged();

    VOPlayerData _data;
    engine::Handle<FixedPointPositionModule> _positionModule;
    mutable engine::Handle<BasePlayerBehaviourModule> _physicsModule; // Is looked up at its first use.
    engine::Ref<ChainInput> _turnInput;
    engine::Ref<ChainInput> _formerInput; // A copy that is kept during a gesture.
    bool _selected = false;
    int _turnsWithBallPossession = 0; // Counts a keeper's turns in a row.
    engine::Subscription _deselection;
};

}
