#include "feedback/PopupMessages.h"

#include "core/Localization.h"

namespace feedback {
namespace {

NotificationConfig ErrorConfig(const std::string& text, const std::string& title)
{
    const auto data = engine::MakeRef<StandardNotificationData>();
    data->Title = title.empty() ? core::Loca::Get("general_error") : title;
    data->Content = text;
    data->Icon = "icon_error";
    return {"StandardNotification", {{core::Loca::Get("alert_button_ok")}}, data};
}

}

ShowErrorMessage::ShowErrorMessage(
    const core::MessageBase& sender, const std::string& text, const std::string& title)
    : ShowPopupMessage(sender, ErrorConfig(text, title))
{
}

}
