#include "app/account/UserManager.h"
#include "app/account/UserNameChange.h"
#include "core/Localization.h"
#include "engine/canvas/Pointers.h"
#include "engine/canvas/TextInput.h"
#include "engine/scene/Object.h"
#include "feedback/popups/BaseNotification.h"
#include "model/app/AccountChanges.h"

namespace app {
namespace {

// Asks the player for his name. Before his first match he cannot leave it without one.
class ChangeUserNameNotification final
    : public feedback::AbstractNotification<ChangeUserNameNotificationData> {
public:
    void OnInputChanged(const std::string& text) { _button->SetInteractable(!NameFrom(text).empty()); }

    void Confirm()
    {
        if (!IsOpen() || !_button->IsInteractable())
            return;
        _frame->SetText(core::Loca::Get("popup_waiting_for_user_name_change"));
        _button->SetInteractable(false);
        _userManager->ChangeUserName(_input->Text());
        Close();
    }

    static const engine::Table kTable;

private:
    void ProcessData(const ChangeUserNameNotificationData& data) override
    {
        const IUser& user = *_userManager->User();
        _onClose = data.OnClose;
        _frame->SetIcon(data.Icon);
        _input->SetText("");
        _button->SetInteractable(false);
        _abortButton->SetActive(data.AllowAbort);
        _placeHolderText->SetText(user.Settings->UsernameValidated
                ? engine::WithoutMarkup(user.Username)
                : core::Loca::Get("popup_change_name_placeholder"));
    }

    void LateInit() override
    {
        BaseNotification::LateInit();
        _input->Select();
    }

    engine::Handle<engine::TextInput> _input;
    engine::Handle<engine::Label> _placeHolderText;
    engine::Handle<engine::Button> _button;
    engine::Handle<engine::Object> _abortButton;
    core::EnsuredService<IUserManager> _userManager;
};

const engine::Table ChangeUserNameNotification::kTable =
    engine::Describe<ChangeUserNameNotification, feedback::BaseNotification>("ChangeUserNameNotification",
        {
            {"Input", &ChangeUserNameNotification::_input},
            {"PlaceHolderText", &ChangeUserNameNotification::_placeHolderText},
            {"Button", &ChangeUserNameNotification::_button},
            {"AbortButton", &ChangeUserNameNotification::_abortButton},
        },
        {
            {"OnInputChanged", &ChangeUserNameNotification::OnInputChanged},
            {"Confirm", &ChangeUserNameNotification::Confirm},
        });

}
}
