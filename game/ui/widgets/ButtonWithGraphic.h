#pragma once

#include "core/Services.h"
#include "engine/base/Asset.h"
#include "engine/canvas/Control.h"
#include "engine/canvas/Image.h"
#include "engine/canvas/Label.h"
#include "engine/movement/ClipPlayer.h"
#include "feedback/sound/SoundManager.h"
#include "feedback/sound/Sounds.h"
#include "feedback/tooltips/ToolTipTrigger.h"

#include <string>
#include <vector>

namespace ui {

// The button of all menus: it sounds, also where it cannot be used, and a long press that showed a tooltip is
// no click.
class ButtonWithGraphic : public engine::Button {
public:
    std::string Text() const { return Caption() ? Caption()->Text() : ""; }
    void SetText(const std::string& text);

    engine::Binding onPress; // as the pointer goes down
    engine::Binding OnHold; // true when it has been held for a moment, false at the end; that is no click
    engine::Binding OnInactiveClick; // although it cannot be used

    void Created() override;
    void OnPointerDown(engine::PointerEvent& event) override;
    void OnPointerUp(engine::PointerEvent& event) override;
    void OnPointerClick(engine::PointerEvent& event) override;
    void OnSubmit() override;

    static const engine::Table kTable;

protected:
    void ShowState(engine::ControlState state, bool isSudden) override;

private:
    engine::Label* Caption() const;
    void PlayFeedback();
    engine::Routine WaitForHold();

    engine::Handle<engine::Label> _label; // the first one below it when none is named
    engine::Handle<engine::Image> _buttonGraphic; // shows whether it can be used
    engine::Asset<engine::Sprite> _disabledSprite; // else it is coloured
    engine::Colour _disabledColor{0.5f, 0.5f, 0.5f, 0.5f};
    std::string _sound = feedback::Sounds::BUTTON, _disabledSound = "evil_laugh";
    std::vector<engine::Handle<engine::ClipPlayer>> _animations; // played with every click

    engine::Ref<engine::Sprite> _activeSprite;
    engine::Colour _graphicColor;
    bool _isLookKnown = false, _wasHeld = false;
    engine::RoutineHandle _holding;
    engine::Handle<feedback::BaseToolTipTrigger> _toolTipTrigger;
    int _lastToolTipTriggerCount = 0;
    core::EnsuredService<feedback::ISoundManager> _soundManager;
};

}
