#include "ui/widgets/ProgressBar.h"

#include "engine/base/Text.h"
#include "engine/draw/ParticleSystem.h"
#include "engine/scene/Object.h"

#include <fmt/format.h>

#include <algorithm>
#include <cmath>

namespace ui {

const engine::Table ProgressBarAnimation::kTable =
    engine::Describe<ProgressBarAnimation>("ProgressBarAnimation",
        {{"Duration", &ProgressBarAnimation::Duration}, {"Easing", &ProgressBarAnimation::Easing}});

const engine::Table ProgressBar::kTable = engine::Describe<ProgressBar, engine::Component>("ProgressBar",
    {
        {"FillType", &ProgressBar::_fillType},
        {"FillText", &ProgressBar::_fillText},
        {"Foreground", &ProgressBar::_foreground},
        {"IconWhenFull", &ProgressBar::_iconWhenFull},
        {"BoolInterpolateColor", &ProgressBar::_interpolatesColor},
        {"EmptyColor", &ProgressBar::_emptyColor},
        {"FullColor", &ProgressBar::_fullColor},
        {"Color", &ProgressBar::Color},
        {"Horizontal", &ProgressBar::_isHorizontal},
        {"Animate", &ProgressBar::Animate},
        {"AnimationParams", &ProgressBar::AnimationParams},
        {"ShowAsPercentage", &ProgressBar::_showsPercentage},
        {"MovingRefillEffect", &ProgressBar::_movingRefillEffect},
        {"StaticRefillEffect", &ProgressBar::_staticRefillEffect},
        {"AnimatedIcon", &ProgressBar::_animatedIcon},
    });

void ProgressBar::UpdateCurrentAndMaxAmount(float current, float max)
{
    _currentAmount = current;
    _maxAmount = max;
    _tween.Cancel();
    if (!Animate || current <= 0) {
        _drawnAmount = current;
        Redraw();
        return;
    }
    _tween = engine::Tween::Value(
        GetObject(), _drawnAmount, current, AnimationParams.Duration, [this](float amount) {
            _drawnAmount = amount;
            Redraw();
            OnTween(_drawnAmount / _currentAmount);
        });
    _tween.With(AnimationParams.Easing).OnDone([this] { TweenEnded(); });
}

void ProgressBar::SetCustomText(const std::string& text)
{
    _customText = text;
    Redraw();
}

void ProgressBar::UpdateStaticEffectEmission(float rate)
{
    if (!_staticRefillEffect)
        return;
    for (engine::ParticleSystem* particles : _staticRefillEffect->GetAllBelow<engine::ParticleSystem>())
        particles->Rate = rate;
}

void ProgressBar::Redraw()
{
    const float range = _maxAmount - MinAmount;
    const float part = _maxAmount == 0 || range == 0 ? 0 : (_drawnAmount - MinAmount) / range;
    Fill(part);
    const float filled = std::clamp(_foreground->Filled(), 0.0f, 1.0f);
    _foreground->SetColour(_interpolatesColor ? engine::Mixed(_emptyColor, _fullColor, filled) : Color);
    ProgressLabel = LabelFor(part);
    if (_fillText)
        _fillText->SetText(ProgressLabel);
    if (_movingRefillEffect)
        MoveEffect(filled);
    if (_staticRefillEffect)
        _staticRefillEffect->SetActive(true);
    if (_iconWhenFull)
        _iconWhenFull->SetActive(part == 1);
    if (_animatedIcon)
        _animatedIcon->Play();
}

void ProgressBar::Fill(float part)
{
    if (_fillType == ProgressBarFillType::FillImage)
        _foreground->SetFilled(part);
    else
        _foreground->Rect().SetAnchors({{0, 0}, _isHorizontal ? glm::vec2(part, 1) : glm::vec2(1, part)});
}

std::string ProgressBar::LabelFor(float part) const
{
    if (ShowCustomText)
        return _customText;
    if (_showsPercentage)
        return fmt::format("{:.0f}%", engine::RoundHalfToEven(part * 100));
    return fmt::format("{:.0f}/{:.0f}", std::floor(_drawnAmount), std::floor(_maxAmount));
}

void ProgressBar::MoveEffect(float part)
{
    _movingRefillEffect->SetActive(true);
    for (engine::ParticleSystem* particles : _movingRefillEffect->GetAllBelow<engine::ParticleSystem>()) {
        if (!particles->IsPlaying())
            particles->Play();
    }
    _movingRefillEffect->Transform().SetLocalScale(
        _isHorizontal ? glm::vec3(part, 1, 1) : glm::vec3(1, part, 1));
}

void ProgressBar::TweenEnded()
{
    if (_movingRefillEffect) {
        for (engine::ParticleSystem* particles : _movingRefillEffect->GetAllBelow<engine::ParticleSystem>())
            particles->Stop();
    }
    OnTween(1);
}

}
