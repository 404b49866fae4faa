#include "app/settings/AccountNotifications.h"

#include "engine/canvas/TextInput.h"

namespace app {

const engine::Table GameSettingsNotification::kTable =
    engine::Describe<GameSettingsNotification, feedback::BaseNotification>("GameSettingsNotification",
        {
            {"Animations", &GameSettingsNotification::_animations},
            {"BlockMiniquests", &GameSettingsNotification::_blockMiniquests},
            {"BlockInvites", &GameSettingsNotification::_blockInvites},
            {"VisitorsNone", &GameSettingsNotification::_visitorsNone},
            {"VisitorsMedium", &GameSettingsNotification::_visitorsMedium},
            {"VisitorsHigh", &GameSettingsNotification::_visitorsHigh},
            {"Effects", &GameSettingsNotification::_effects},
        });

void GameSettingsNotification::ProcessData(const GameSettingsNotificationData& data)
{
    _animations->SetOn(!data.Settings.AnimationsDisabled);
    _blockMiniquests->SetOn(data.Settings.PopupNotificationFilterLevel == NotificationFilter::NewVisitor);
    _blockInvites->SetOn(!data.Settings.AllowFriendRequests);
}

void GameSettingsNotification::WriteTo(Settings& settings) const
{
    settings.AnimationsDisabled = !_animations->IsOn();
    settings.PopupNotificationFilterLevel =
        _blockMiniquests->IsOn() ? NotificationFilter::NewVisitor : NotificationFilter::None;
    settings.AllowFriendRequests = !_blockInvites->IsOn();
}

namespace {

// Base of the popups that ask for an address or a password. Their inputs are empty whenever they open. No
// screen offers them at present, because clubs have neither.
class AccountNotification : public feedback::AbstractNotification<feedback::StandardNotificationData> {
    void ProcessData(const feedback::StandardNotificationData&) final
    {
        for (engine::TextInput* const input :
            GetObject().GetAllBelow<engine::TextInput>(engine::Inactive::Include))
            input->SetText("");
    }
};

struct ChangeEmailNotification final : AccountNotification {
    static const engine::Table kTable;
};
struct ChangePasswordNotification final : AccountNotification {
    static const engine::Table kTable;
};
struct DeleteAccountNotification final : AccountNotification {
    static const engine::Table kTable;
};

const engine::Table ChangeEmailNotification::kTable =
    engine::Describe<ChangeEmailNotification, feedback::BaseNotification>("ChangeEmailNotification");
const engine::Table ChangePasswordNotification::kTable =
    engine::Describe<ChangePasswordNotification, feedback::BaseNotification>("ChangePasswordNotification");
const engine::Table DeleteAccountNotification::kTable =
    engine::Describe<DeleteAccountNotification, feedback::BaseNotification>("DeleteAccountNotification");

}
}
