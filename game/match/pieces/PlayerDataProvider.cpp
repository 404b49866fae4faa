#include "match/pieces/PlayerDataProvider.h"

#include "match/Game.h"
#include "match/actions/PlayerMoveInput.h"
#include "match/pieces/BallBehaviourModule.h"
#include "match/pieces/PlayerBehaviourModule.h"
#include "world/GameEntity.h"

namespace match {
namespace {

constexpr int kMostTurnsWithBall = 2;

}

int StatOf(const club::VOPlayer& player, club::PlayerStat stat)
{
    const auto found = player.Stats.find(stat);
    return found == player.Stats.end() ? 0 : found->second;
}

BasePlayerDataProvider::BasePlayerDataProvider(
    const VOPlayerData& data, engine::Handle<FixedPointPositionModule> position)
    : _data(data)
    , _positionModule(position)
{
    _deselection = Game().Bus().Subscribe<DeselectPlayersMessage>([this](auto& message) {
        if (message.Exclude.Get() != this && std::exchange(_selected, false))
            VisualStateChanged();
    });
}

bool BasePlayerDataProvider::IsOwn() const { return &Team() == &Game().UserTeam(); }

BasePlayerBehaviourModule& BasePlayerDataProvider::PhysicsModule() const
{
    if (!_physicsModule)
        _physicsModule = Owner()->GetModule<BasePlayerBehaviourModule>();
    return *_physicsModule;
}

BasePlayerDataProvider& BasePlayerDataProvider::Real()
{
    return _data.IsGhost ? *Game().GetPlayer(Id()) : *this;
}

engine::Handle<BasePlayerDataProvider> BasePlayerDataProvider::GetGhost() const
{
    const auto run = _turnInput ? _turnInput->First<PlayerMoveInput>() : nullptr;
    return run ? run->GetPlayerGhost() : nullptr;
}

FixedVector2 BasePlayerDataProvider::PlannedPosition() const
{
    const auto run = _turnInput ? _turnInput->First<PlayerMoveInput>() : nullptr;
    return run ? run->Target : Position();
}

bool BasePlayerDataProvider::HoldsBall() const { return Game().GetPlayerWithBallPossession().Get() == this; }

void BasePlayerDataProvider::PossessionChanged(bool hasPossession)
{
    const std::string layer = IsGoalkeeper() ? "Goalkeeper" : "Player";
    _positionModule->ChangeLayer(hasPossession ? "Ball" + layer : layer);
    VisualStateChanged();
}

void BasePlayerDataProvider::SetSelected(bool selected)
{
    Game().Bus().Publish(DeselectPlayersMessage{this, this});
    _selected = selected;
    VisualStateChanged();
}

void BasePlayerDataProvider::VisualStateChanged()
{
    OnStateChanged();
    if (const auto ball = Game().GetBall())
        ball->OnStateChanged();
}

void BasePlayerDataProvider::SetInput(const engine::Ref<GameInput>& input, Insert insert)
{
    if (_data.IsGhost)
        return Real().SetInput(input);
    const auto kick = engine::RefCast<BallInput>(input);
    if (kick && kick->IsTooShort()) {
        kick->StopPreview();
        TryForcingPassInput();
        return;
    }
    if (!_turnInput)
        _turnInput = engine::MakeRef<ChainInput>();
    _turnInput->AddInputAt(input, insert == Insert::First ? 0 : StepCount());
    if (const auto run = _turnInput->First<PlayerMoveInput>(); run && insert == Insert::First)
        run->UpdateBallPossession();
    _formerInput = nullptr;
    VisualStateChanged();
}

void BasePlayerDataProvider::RemoveInput()
{
    if (_data.IsGhost)
        return Real().RemoveInput();
    if (const auto input = std::exchange(_turnInput, nullptr)) {
        input->StopPreview();
        VisualStateChanged();
    }
}

void BasePlayerDataProvider::ResetAndRemoveInput()
{
    if (const auto& input = Real()._turnInput)
        input->Reset();
    RemoveInput();
}

bool BasePlayerDataProvider::MayPlan() const { return IsOwn() && Game().TurnActive(); }

bool BasePlayerDataProvider::IsKickAt(size_t step) const
{
    return step < StepCount() && engine::RefCast<BallInput>(_turnInput->Inputs()[step]);
}

std::optional<PlanRequest> BasePlayerDataProvider::BeginPlanning(Gesture gesture)
{
    BasePlayerDataProvider& real = Real();
    if (!MayPlan() || (_data.IsGhost && !real._turnInput))
        return {};
    real._formerInput = real._turnInput ? engine::RefCast<ChainInput>(real._turnInput->Copy()) : nullptr;
    const PlanRequest request =
        _data.IsGhost ? real.BeginOnGhost(gesture, *this) : BeginOnFootballer(gesture);
    request.Player->SetSelected(true);
    return request;
}

PlanRequest BasePlayerDataProvider::BeginOnGhost(Gesture gesture, BasePlayerDataProvider& ghost)
{
    if (gesture == Gesture::DragBall && HoldsBall()) {
        if (IsKickAt(1))
            _turnInput->RemoveLast();
        else if (IsKickAt(0))
            _turnInput->RemoveFirst();
        return {.Player = &ghost, .HasBallPossession = true};
    }
    if (IsKickAt(0))
        _turnInput->RemoveLast();
    else
        RemoveInput();
    return RunRequest();
}

// A kick that comes first survives a new run, and a run that comes second survives a new kick.
PlanRequest BasePlayerDataProvider::BeginOnFootballer(Gesture gesture)
{
    const bool kicks = HoldsBall() && (gesture == Gesture::DragBall || IsGoalkeeper());
    const bool keepsAStep = HasBallPossession() && IsKickAt(0);
    if (kicks && keepsAStep && StepCount() > 1) {
        _turnInput->TakeOutFirst();
        return {.Player = this, .HasBallPossession = true, .InsertInputAsFirst = true};
    }
    if (kicks || !keepsAStep)
        ResetAndRemoveInput();
    else if (StepCount() > 1)
        _turnInput->RemoveLast();
    return kicks ? PlanRequest{.Player = this, .HasBallPossession = true} : RunRequest();
}

PlanRequest BasePlayerDataProvider::RunRequest()
{
    return {.Player = this, .MovePlayer = true, .HasBallPossession = HoldsBall() && !IsKickAt(0)};
}

void BasePlayerDataProvider::CancelPlanning()
{
    if (_data.IsGhost)
        return Real().CancelPlanning();
    RemoveInput();
    _turnInput = std::exchange(_formerInput, nullptr);
    if (_turnInput)
        _turnInput->StartPreview();
    VisualStateChanged();
}

void BasePlayerDataProvider::TakeBackRun()
{
    if (_data.IsGhost)
        return Real().TakeBackRun();
    if (!MayPlan() || StepCount() == 0)
        return;
    if (!IsKickAt(0))
        ResetAndRemoveInput();
    else if (StepCount() > 1)
        _turnInput->RemoveLast();
    VisualStateChanged();
}

bool BasePlayerDataProvider::TakeBackKick()
{
    BasePlayerDataProvider& real = Real();
    const size_t step = _data.IsGhost ? 1 : 0;
    if (!MayPlan() || !real.IsKickAt(step))
        return false;
    real._turnInput->RemoveInput(real._turnInput->Inputs()[step]);
    real.VisualStateChanged();
    real.TryForcingPassInput();
    return true;
}

void BasePlayerDataProvider::OnTurnStarted()
{
    _turnsWithBallPossession = IsGoalkeeper() && HoldsBall() ? _turnsWithBallPossession + 1 : 0;
    TryForcingPassInput();
}

bool BasePlayerDataProvider::MustPlayBall() const { return _turnsWithBallPossession >= kMostTurnsWithBall; }

void BasePlayerDataProvider::TryForcingPassInput()
{
    if (!MustPlayBall() || !MayPlan() || StepCount() > 0)
        return;
    const auto pass = engine::MakeRef<PassBallInput>(*this);
    const Fixed range = pass->MaxDistance();
    pass->SetMove(Position() + FixedVector2{0, Team().IsHomeTeam ? range : -range});
    pass->StartPreview();
    SetInput(pass);
}

}
