#include "core/ApplicationMessages.h"
#include "core/Localization.h"
#include "engine/input/Input.h"
#include "feedback/popups/PopupManager.h"
#include "ui/Navigator.h"
#include "world/InputManager.h"

namespace ui {
namespace {

// The back key, Escape on a keyboard: leaves the innermost thing that is shown, and at last the game.
class ReturnButtonAppCloser final : public ViewModelBehavior {
public:
    static const engine::Table kTable;

private:
    void Update(float) override
    {
        if (engine::Input::Current().WentDownKey(engine::Key::Back))
            GoBack();
    }

    void GoBack()
    {
        if (feedback::INotification* const popup = _popupManager->GetActiveNotification()) {
            if (popup->GetData()->MayUseCloseButton)
                popup->Close();
            return;
        }
        if (!_input->IsDefaultInputMode()) { // Something is being dragged or placed.
            _input->StopInputMode(world::InputModeStop::Cancel);
            return;
        }
        const std::optional<Navigate>& shown = _navigator->CurrentNavigate();
        if (!shown || shown->ScreenType == "MainWindow")
            AskToQuit();
        else if (!shown->WindowInstance->GoBack())
            _navigator->CloseCurrentWindow(CloseRestriction::HardwareButton);
    }

    void AskToQuit()
    {
        if (!core::Loca::Exists("notification_close_app_title"))
            return; // the game is still starting: there are no words yet
        _bus->Publish(feedback::ShowTextMessageYesNo(
            this, core::Loca::Get("notification_close_app_content"),
            core::Loca::Get("notification_close_app_title"), "icon_error",
            [bus = _bus.Service()](auto&) { bus->Publish(core::QuitGameMessage{&*bus}); }, {},
            feedback::PopupFlag::Default, feedback::Question::Loss));
    }

    engine::Handle<feedback::PopupManager> _popupManager;
    core::EnsuredService<INavigator> _navigator;
    core::EnsuredService<world::IInputManager> _input;
};

const engine::Table ReturnButtonAppCloser::kTable =
    engine::Describe<ReturnButtonAppCloser, ViewModelBehavior>(
        "ReturnButtonAppCloser", {{"PopupManager", &ReturnButtonAppCloser::_popupManager}});

}
}
