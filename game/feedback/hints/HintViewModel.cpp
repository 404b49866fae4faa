#include "feedback/hints/HintViewModel.h"

#include "core/Localization.h"
#include "engine/canvas/Rect.h"
#include "ui/Pieces.h"

#include <utility>

namespace feedback {
namespace {

constexpr float kRoomForButtons = 100;

}

const engine::Table HintViewModel::kTable =
    engine::Describe<HintViewModel, engine::Component>("HintViewModel",
        {
            {"Text", &HintViewModel::_text},
            {"Icon", &HintViewModel::_icon},
            {"Animation", &HintViewModel::_animation},
            {"Bubble", &HintViewModel::_bubble},
        },
        {{"TriggerBubbleShrink", &HintViewModel::TriggerBubbleShrink}});

HintConfig HintConfig::Of(const std::string& key) { return {key, core::Loca::Get(key)}; }

void HintViewModel::Show(HintConfig config)
{
    _config = std::move(config);
    MakeRoomForButtons(_config->ShowMenuButtons);
    SetSmall(false);
    ui::SetIcon(_icon, _config->Icon);
    if (IsActiveAndEnabled())
        Begin();
    else
        GetObject().SetActive(true);
}

void HintViewModel::Hide()
{
    _config.reset();
    _text->SetText("");
    GetObject().SetActive(false);
}

// A popup is filled before it is shown.
void HintViewModel::Enabled()
{
    if (_config)
        Begin();
}

void HintViewModel::Begin()
{
    Animate();
    _timer.Stop();
    if (_config->LifeTime > 0)
        _timer = StartRoutine(WaitForSecondsAndHide(_config->LifeTime));
}

void HintViewModel::Animate()
{
    if (_animation)
        _animation->Play();
}

void HintViewModel::TriggerBubbleShrink()
{
    if (_config)
        SetSmall(!_isSmall);
}

void HintViewModel::SetSmall(bool isSmall)
{
    _isSmall = isSmall;
    _text->SetText(isSmall ? "..." : _config->Text);
    _bubble->Grow = isSmall ? 0 : 1;
    _bubble->MarkForRebuild();
}

void HintViewModel::MakeRoomForButtons(bool isWanted)
{
    if (std::exchange(_isMoved, isWanted) == isWanted)
        return;
    engine::Rect& layout = engine::Rect::Of(GetObject());
    layout.SetPosition(layout.Position() + glm::vec2(0, isWanted ? -kRoomForButtons : kRoomForButtons));
}

engine::Routine HintViewModel::WaitForSecondsAndHide(float lifeTime)
{
    co_await engine::Seconds(lifeTime);
    const HideHintMessage over{this, _config->HintType};
    Hide();
    _bus->Publish(over);
}

}
