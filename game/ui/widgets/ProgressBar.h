#pragma once

#include "engine/canvas/Image.h"
#include "engine/canvas/Label.h"
#include "engine/movement/ClipPlayer.h"
#include "engine/movement/Tween.h"

#include <string>

namespace ui {

NAMED_ENUM(ProgressBarFillType, Scale, FillImage)

struct ProgressBarAnimation {
    float Duration = 1; // seconds
    engine::Ease Easing = engine::Ease::Linear;

    static const engine::Table kTable;
};

// How far something has come, as a bar with a label. The amounts are drawn whenever one but the least
// changes.
class ProgressBar final : public engine::Component {
public:
    float MinAmount = 0;
    bool ShowCustomText = false;
    bool Animate = false; // moves to a new amount
    ProgressBarAnimation AnimationParams;
    engine::Colour Color; // unless it goes from red to green
    std::string ProgressLabel; // the text that was drawn last
    engine::Event<float> OnTween; // the part of the way that the drawn amount has come; 1 at the end

    float MaxAmount() const { return _maxAmount; }
    void SetMaxAmount(float amount) { UpdateCurrentAndMaxAmount(_currentAmount, amount); }
    float CurrentAmount() const { return _currentAmount; }
    void SetCurrentAmount(float amount) { UpdateCurrentAndMaxAmount(amount, _maxAmount); }
    void UpdateCurrentAndMaxAmount(float current, float max);

    const std::string& CustomText() const { return _customText; }
    void SetCustomText(const std::string& text);

    // Sets the rate of every particle system in the static refill effect.
    void UpdateStaticEffectEmission(float rate);

    static const engine::Table kTable;

private:
    void Disabled() override { _tween.Cancel(); }

    void Redraw();
    void Fill(float part);
    std::string LabelFor(float part) const;
    void MoveEffect(float part);
    void TweenEnded();

    ProgressBarFillType _fillType{};
    engine::Handle<engine::Label> _fillText;
    engine::Handle<engine::Image> _foreground;
    engine::Handle<engine::Object> _iconWhenFull;
    bool _interpolatesColor = true;
    engine::Colour _emptyColor{1, 0, 0, 1}, _fullColor{0, 1, 0, 1};
    bool _isHorizontal = true;
    bool _showsPercentage = false;
    engine::Handle<engine::Object> _movingRefillEffect, _staticRefillEffect; // with particles
    engine::Handle<engine::ClipPlayer> _animatedIcon;

    float _drawnAmount = 0; // on the way to the current one
    float _maxAmount = 0;
    float _currentAmount = -1;
    std::string _customText;
    engine::Tween _tween;
};

}
