#include "ui/widgets/ButtonWithGraphic.h"

#include "engine/scene/Object.h"

namespace ui {
namespace {

constexpr double kHoldSeconds = 0.35;

}

const engine::Table ButtonWithGraphic::kTable =
    engine::Describe<ButtonWithGraphic, engine::Button>("ButtonWithGraphic",
        {
            {"onPress", &ButtonWithGraphic::onPress},
            {"OnHold", &ButtonWithGraphic::OnHold},
            {"OnInactiveClick", &ButtonWithGraphic::OnInactiveClick},
            {"Label", &ButtonWithGraphic::_label},
            {"ButtonGraphic", &ButtonWithGraphic::_buttonGraphic},
            {"DisabledSprite", &ButtonWithGraphic::_disabledSprite},
            {"DisabledColor", &ButtonWithGraphic::_disabledColor},
            {"Sound", &ButtonWithGraphic::_sound},
            {"DisabledSound", &ButtonWithGraphic::_disabledSound},
            {"Animations", &ButtonWithGraphic::_animations},
        });

void ButtonWithGraphic::Created()
{
    Button::Created();
    _toolTipTrigger = GetObject().Get<feedback::BaseToolTipTrigger>();
}

engine::Label* ButtonWithGraphic::Caption() const
{
    return _label ? _label.Get() : GetObject().GetBelow<engine::Label>(engine::Inactive::Include);
}

void ButtonWithGraphic::SetText(const std::string& text)
{
    if (engine::Label* const caption = Caption())
        caption->SetText(text);
}

void ButtonWithGraphic::OnPointerDown(engine::PointerEvent& event)
{
    Button::OnPointerDown(event);
    if (_toolTipTrigger)
        _lastToolTipTriggerCount = _toolTipTrigger->Triggered();
    _wasHeld = false;
    if (IsUsable() && !OnHold.Calls.empty())
        _holding = StartRoutine(WaitForHold());
    if (IsUsable())
        onPress();
}

engine::Routine ButtonWithGraphic::WaitForHold()
{
    co_await engine::RealSeconds(kHoldSeconds);
    _wasHeld = true;
    PlayFeedback();
    OnHold(true);
}

void ButtonWithGraphic::OnPointerUp(engine::PointerEvent& event)
{
    Button::OnPointerUp(event);
    _holding.Stop();
    if (_wasHeld)
        OnHold(false);
}

void ButtonWithGraphic::OnSubmit()
{
    PlayFeedback();
    Button::OnSubmit();
}

void ButtonWithGraphic::OnPointerClick(engine::PointerEvent& event)
{
    if (_wasHeld)
        return;
    if (_toolTipTrigger && _toolTipTrigger->Triggered() > _lastToolTipTriggerCount) {
        _toolTipTrigger->HideToolTip();
        return;
    }
    PlayFeedback();
    if (!IsUsable())
        OnInactiveClick();
    Button::OnPointerClick(event);
}

void ButtonWithGraphic::PlayFeedback()
{
    if (_soundManager.Ensured())
        _soundManager->PlaySound(IsUsable() ? _sound : _disabledSound);
    for (const auto& animation : _animations) {
        if (animation)
            animation->Play();
    }
}

void ButtonWithGraphic::ShowState(engine::ControlState state, bool isSudden)
{
    Button::ShowState(state, isSudden);
    if (!_buttonGraphic)
        return;
    if (!std::exchange(_isLookKnown, true)) {
        _activeSprite = _buttonGraphic->Sprite();
        _graphicColor = _buttonGraphic->Colour();
    }
    const bool isDisabled = state == engine::ControlState::Disabled;
    if (_disabledSprite)
        _buttonGraphic->SetSprite(isDisabled ? _disabledSprite.Get() : _activeSprite);
    else
        _buttonGraphic->SetColour(isDisabled ? _disabledColor : _graphicColor);
}

}
