/*
 * Offers buttons that move, turn, commit or cancel the object being placed. The bar keeps no state
 * of the move: it reads the current input mode, and ShowMoveArrowsMessage tells it which arrows to
 * enable. Presses go back as calls on the input manager or the mode, or as MoveArrowClickedMessage
 * on the bus. The zoom button changes a stored setting instead.
 */
#include "app/settings/SettingsManager.h"
#include "engine/canvas/Control.h"
#include "engine/canvas/Label.h"
#include "engine/input/Input.h"
#include "park_view/placing/PlacingMessages.h"
#include "park_view/placing/RotateAndPlaceInputMode.h"
#include "ui/ViewModelBehavior.h"

namespace devtools {
namespace {

using park_view::ShowMoveArrowsMessage;

// The buttons of the move mode, which is running whenever the bar is shown. The view looks along the rows, so
// up on the screen is the next row.
class MoveBar final : public ui::ViewModelBehavior {
public:
    static const engine::Table kTable;

private:
    void Init() override
    {
        ViewModelBehavior::Init();
        On<ShowMoveArrowsMessage>([this](auto& message) { Refresh(message.Directions); });
        // Until the first message comes the arrows are off, while the other buttons already follow
        // the mode.
        Refresh(ShowMoveArrowsMessage::None);
        ShowZoom();
    }

    void Update(float) override
    {
        // The key obeys the state of the button, so it cannot commit a place that the button
        // refuses.
        if (engine::Input::Current().WentDownKey(engine::Key::Return) && _ok->IsUsable())
            Commit();
    }

    // The mode renews its arrows after each check of the place.
    void Refresh(int directions)
    {
        const auto mode = engine::HandleCast<park_view::MoveEntityInputMode>(_input->GetCurrentInputMode());
        // The cast gives null when the current mode is of another type, and the button is then
        // off.
        _ok->SetInteractable(mode && mode->Fits());
        _turn->SetInteractable(Turning() && Turning()->ShowRotateButton());
        // The directions are bits of one number, so several arrows can be on at once. Up stands
        // for South because the next row lies higher on the screen.
        _left->SetInteractable(directions & ShowMoveArrowsMessage::West);
        _right->SetInteractable(directions & ShowMoveArrowsMessage::East);
        _up->SetInteractable(directions & ShowMoveArrowsMessage::South);
        _down->SetInteractable(directions & ShowMoveArrowsMessage::North);
    }

    engine::Handle<park_view::IRotationInputMode> Turning() const
    {
        return engine::HandleCast<park_view::IRotationInputMode>(_input->GetCurrentInputMode());
    }

    void Commit() { _input->StopInputMode(world::InputModeStop::Commit); }
    void Cancel() { _input->StopInputMode(world::InputModeStop::Cancel); }
    // Needs a current mode that can rotate. Refresh enables the button only for such a mode.
    void Turn() { Turning()->Rotate(90, true); }
    void MoveAcross(int steps)
    {
        _bus->Publish(park_view::MoveArrowClickedMessage{this, glm::vec2(steps, 0)});
    }
    void MoveAlong(int steps)
    {
        _bus->Publish(park_view::MoveArrowClickedMessage{this, glm::vec2(0, steps)});
    }

    // It takes effect with the next move.
    void NextZoom()
    {
        // This is a copy, so the change takes hold only through SaveSettings.
        app::Settings settings = *_settings->Settings();
        const auto strengths = engine::AllOf<app::AutoZoomStrength>();
        // Steps to the next strength and wraps after the last: with three of them, 2 leads to (2 +
        // 1) % 3 = 0. The enum values must therefore count from 0 in the order of the list.
        settings.PlacementZoomStrength =
            strengths[(static_cast<size_t>(settings.PlacementZoomStrength) + 1) % strengths.size()];
        _settings->SaveSettings(settings);
        ShowZoom();
    }

    void ShowZoom()
    {
        _zoom->SetText("Zoom: " + engine::NameOf(_settings->Settings()->PlacementZoomStrength));
    }

    engine::Handle<engine::Control> _ok, _turn, _left, _right, _up, _down;
    engine::Handle<engine::Label> _zoom;
    core::EnsuredService<world::IInputManager> _input;
    core::EnsuredService<app::ISettingsManager> _settings;
};

const engine::Table MoveBar::kTable = engine::Describe<MoveBar, ui::ViewModelBehavior>("MoveBar",
    {
        {"Ok", &MoveBar::_ok},
        {"Turn", &MoveBar::_turn},
        {"Left", &MoveBar::_left},
        {"Right", &MoveBar::_right},
        {"Up", &MoveBar::_up},
        {"Down", &MoveBar::_down},
        {"Zoom", &MoveBar::_zoom},
    },
    {
        {"Commit", &MoveBar::Commit},
        {"Cancel", &MoveBar::Cancel},
        {"Rotate", &MoveBar::Turn},
        {"MoveAcross", &MoveBar::MoveAcross},
        {"MoveAlong", &MoveBar::MoveAlong},
        {"NextZoom", &MoveBar::NextZoom},
    });

}
}
