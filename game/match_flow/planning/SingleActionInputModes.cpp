#include "match_flow/planning/SingleActionInputModes.h"

#include "match/actions/PlayerMoveInput.h"
#include "park/agents/AnimationModule.h"
#include "park/entities/PinModule.h"
#include "world/GameEntity.h"
#include "world/InputManager.h"

namespace match_flow {
namespace {

using engine::Fixed;
using engine::FixedVector2;
using match::BasePlayerDataProvider;

constexpr Fixed kFirstAim = 2; // Until the pointer comes, the action is aimed so far ahead of him.

class SingleActionInputMode : public world::InputMode {
public:
    void Start() override
    {
        _isStarted = true;
        _action->StartPreview();
        Aim(_player->Position() + _player->Transform().Forward() * kFirstAim);
        _player->Owner()->GetModule<park::PinModule>()->ShowPin(_pin);
        ShowVisualState("ready");
    }

    void SetDown(bool down, world::Cell cell, engine::Handle<world::GameEntity>) override
    {
        if (down)
            OnCurrentCellSet(cell, true);
        else
            _inputManager->StopInputMode(world::InputModeStop::Commit);
    }

    bool ShouldScrollAtBorder() const override { return false; }

protected:
    SingleActionInputMode(
        const engine::Ref<match::GameInput>& action, const engine::Ref<park_view::PinConfig>& pin)
        : _player(&match::PlayerOf(action))
        , _action(action)
        , _pin(pin)
    {
    }

    // It is deeper than his other pins, which come back afterwards.
    static engine::Ref<park_view::PinConfig> MakePin(const std::string& type, const std::string& icon)
    {
        const auto pin = engine::MakeRef<park_view::PinConfig>(type, park_view::PinBaseType::NoPinBase);
        pin->IconName = icon;
        pin->Depth = 2;
        pin->IsBurstPin = pin->RemoveOnClick = false;
        return pin;
    }

    virtual void Aim(FixedVector2 target) = 0;
    virtual bool IsAllowed() const { return true; }

    const engine::Handle<BasePlayerDataProvider> _player;

private:
    void OnCurrentCellSet(world::Cell, bool) override
    {
        if (_isStarted && _player)
            Aim({Fixed(_inputManager->HandledTouchX), Fixed(_inputManager->HandledTouchY)});
    }

    void ShowVisualState(const std::string& state)
    {
        _player->Owner()->GetModule<park::AnimationModule>()->SetVisualState(state);
    }

    void CommitInternal() override
    {
        if (_player && IsAllowed())
            _player->SetInput(_action);
        else
            CancelInternal();
    }

    void CancelInternal() override
    {
        if (!_player)
            return;
        _action->Reset();
        _action->StopPreview();
        ShowVisualState("default");
        _player->CancelPlanning();
    }

    void CleanUp() override
    {
        if (!_player)
            return;
        _player->Owner()->GetModule<park::PinModule>()->HidePin(_pin);
        _player->Game().Bus().Publish(match::DeselectPlayersMessage{this});
    }

    const engine::Ref<match::GameInput> _action;
    const engine::Ref<park_view::PinConfig> _pin;
    core::EnsuredService<world::IInputManager> _inputManager;
    bool _isStarted = false;
};

class MoveBallInputMode final : public SingleActionInputMode {
public:
    MoveBallInputMode(const engine::Ref<match::BallInput>& kick, const std::string& icon)
        : SingleActionInputMode(kick, MakePin("ball_pin", icon))
        , _moveInput(kick)
    {
    }

private:
    void Aim(FixedVector2 target) override { _moveInput->SetMove(target); }
    bool IsAllowed() const override { return !_moveInput->IsTooShort(); }

    const engine::Ref<match::BallInput> _moveInput;
};

class PlayerMoveInputMode final : public SingleActionInputMode {
public:
    explicit PlayerMoveInputMode(const engine::Ref<match::PlayerMoveInput>& run)
        : SingleActionInputMode(run, ActivePin())
        , _moveInput(run)
    {
    }

private:
    static engine::Ref<park_view::PinConfig> ActivePin() { return MakePin("active_pin", "icon_ingame_move"); }

    void Aim(FixedVector2 target) override { _moveInput->SetMove(_player->Position(), target); }

    const engine::Ref<match::PlayerMoveInput> _moveInput;
};

// Returns whether he may be given a new plan, and has none now.
bool BeginAnew(BasePlayerDataProvider& footballer, match::Gesture gesture)
{
    if (!footballer.BeginPlanning(gesture))
        return false;
    footballer.ResetAndRemoveInput();
    return true;
}

}

engine::Ref<world::IInputMode> MakeMoveBallInputMode(
    const engine::Ref<match::BallInput>& kick, const std::string& icon)
{
    if (!kick->Player().HoldsBall() || !BeginAnew(kick->Player(), match::Gesture::DragBall))
        return {};
    return engine::MakeRef<MoveBallInputMode>(kick, icon);
}

engine::Ref<world::IInputMode> MakePlayerMoveInputMode(BasePlayerDataProvider& footballer)
{
    const bool mustKick = footballer.IsGoalkeeper() && footballer.HoldsBall();
    if (mustKick || !BeginAnew(footballer, match::Gesture::Hold))
        return {};
    return engine::MakeRef<PlayerMoveInputMode>(engine::MakeRef<match::PlayerMoveInput>(
        footballer, footballer.HoldsBall() ? match::Carrying::Ball : match::Carrying::Nothing));
}

}
