#include "feedback/PopupMessages.h"

#include "core/Localization.h"

namespace feedback {
namespace {

NotificationConfig TextConfig(const std::string& text, const std::string& title, const std::string& icon,
    std::optional<std::vector<NotificationButton>> buttons, NotificationDelegate onClose)
{
    const auto data = engine::MakeRef<StandardNotificationData>();
    data->Title = title;
    data->Content = text;
    data->Icon = icon;
    data->OnClose = std::move(onClose);
    if (!buttons)
        buttons = {{core::Loca::Get("alert_button_ok")}};
    return {"StandardNotification", std::move(*buttons), data};
}

}

ShowTextMessage::ShowTextMessage(const core::MessageBase& sender, const std::string& text,
    const std::string& title, const std::string& icon, std::optional<std::vector<NotificationButton>> buttons,
    NotificationDelegate onClose)
    : ShowPopupMessage(sender, TextConfig(text, title, icon, std::move(buttons), std::move(onClose)))
{
}

ShowErrorMessage::ShowErrorMessage(
    const core::MessageBase& sender, const std::string& text, const std::string& title)
    : ShowTextMessage(sender, text, title.empty() ? core::Loca::Get("general_error") : title, "icon_error")
{
}

}
