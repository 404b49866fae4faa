#include "core/Services.h"
#include "engine/canvas/Image.h"
#include "engine/canvas/Label.h"
#include "engine/canvas/Toggle.h"
#include "engine/movement/ClipPlayer.h"
#include "feedback/sound/SoundManager.h"

#include <optional>

namespace ui {
namespace {

// The toggle of all menus: it sounds, and changes when its animation is over.
class StandardToggle final : public engine::Toggle {
public:
    void OnPointerClick(engine::PointerEvent& event) override
    {
        if (_soundManager.Ensured())
            _soundManager->PlaySound(_sound);
        if (_animations.empty() || !_animations.front()) {
            Toggle::OnPointerClick(event);
            return;
        }
        for (const auto& animation : _animations) {
            if (animation)
                animation->Play();
        }
        if (!_changing.IsRunning())
            _changing = StartRoutine(ChangeAfterAnimation());
    }

    static const engine::Table kTable;

protected:
    void ShowState(engine::ControlState state, bool isSudden) override
    {
        Toggle::ShowState(state, isSudden);
        if (!_icon)
            return;
        if (!_graphicColor)
            _graphicColor = _icon->Colour();
        _icon->SetColour(state == engine::ControlState::Disabled ? _disabledIconColor : *_graphicColor);
    }

private:
    engine::Routine ChangeAfterAnimation()
    {
        co_await engine::Until([this] { return !_animations.front() || !_animations.front()->IsPlaying(); });
        engine::PointerEvent event;
        Toggle::OnPointerClick(event);
    }

    std::string _sound = "button";
    std::vector<engine::Handle<engine::ClipPlayer>> _animations;
    engine::Handle<engine::Graphic> _icon; // shows whether it can be used
    engine::Colour _disabledIconColor{0.5f, 0.5f, 0.5f, 0.5f};
    std::optional<engine::Colour> _graphicColor; // the icon's own, once it is known
    engine::RoutineHandle _changing;
    core::EnsuredService<feedback::ISoundManager> _soundManager;
};

const engine::Table StandardToggle::kTable =
    engine::Describe<StandardToggle, engine::Toggle>("StandardToggle",
        {
            {"Sound", &StandardToggle::_sound},
            {"Animations", &StandardToggle::_animations},
            {"Icon", &StandardToggle::_icon},
            {"DisabledIconColor", &StandardToggle::_disabledIconColor},
        });

// What else a toggle changes when its OnChanged is bound to them:
//     + Toggle OnChanged=Text:TextColorChanger.OnToggle
class TextColorChanger final : public engine::Component {
public:
    void OnToggle(bool isOn) { _text->SetColour(isOn ? _onState : _offState); }

    static const engine::Table kTable;

private:
    engine::Handle<engine::Label> _text;
    engine::Colour _onState, _offState;
};

const engine::Table TextColorChanger::kTable =
    engine::Describe<TextColorChanger, engine::Component>("TextColorChanger",
        {
            {"Text", &TextColorChanger::_text},
            {"OnState", &TextColorChanger::_onState},
            {"OffState", &TextColorChanger::_offState},
        },
        {{"OnToggle", &TextColorChanger::OnToggle}});

class GraphicsChanger final : public engine::Component {
public:
    void OnToggle(bool isOn) { _image->SetSprite((isOn ? _onState : _offState).Get()); }

    static const engine::Table kTable;

private:
    engine::Handle<engine::Image> _image;
    engine::Asset<engine::Sprite> _onState, _offState;
};

const engine::Table GraphicsChanger::kTable =
    engine::Describe<GraphicsChanger, engine::Component>("GraphicsChanger",
        {
            {"Image", &GraphicsChanger::_image},
            {"OnState", &GraphicsChanger::_onState},
            {"OffState", &GraphicsChanger::_offState},
        },
        {{"OnToggle", &GraphicsChanger::OnToggle}});

}
}
