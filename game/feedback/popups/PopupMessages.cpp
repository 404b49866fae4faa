#include "feedback/popups/PopupMessages.h"

#include "core/Localization.h"
#include "feedback/Icons.h"

namespace feedback {
namespace {

engine::Ref<StandardNotificationData> TextData(
    const std::string& text, const std::string& title, const std::string& icon)
{
    const auto data = engine::MakeRef<StandardNotificationData>();
    data->Title = title;
    data->Content = text;
    data->Icon = icon;
    return data;
}

NotificationConfig TextConfig(const engine::Ref<StandardNotificationData>& data, PopupFlag additionalFlags,
    std::optional<NotificationButtons> buttons, NotificationDelegate onClose)
{
    data->AdditionalFlags = additionalFlags;
    data->OnClose = std::move(onClose);
    if (!buttons)
        buttons = {{core::Loca::Get("alert_button_ok")}};
    return {"StandardNotification", std::move(*buttons), data};
}

NotificationConfig QuestionConfig(const engine::Ref<StandardNotificationData>& data, PriceList prices,
    PopupFlag additionalFlags, Question question, NotificationDelegate onYes, NotificationDelegate onNo)
{
    const bool isLoss = question == Question::Loss;
    data->Prices = std::move(prices);
    data->PricesAreGains = isLoss;
    const NotificationButton yes{core::Loca::Get("alert_button_yes"), std::move(onYes)};
    const NotificationButton no{core::Loca::Get("alert_button_no"), std::move(onNo),
        isLoss ? NotificationButtonType::Primary : NotificationButtonType::Standard};
    return TextConfig(data, additionalFlags, {{yes, no}}, {});
}

}

NotificationConfig CreatePopupNotificationConfig(const std::string& title, const std::string& content,
    NotificationDelegate onConfirm, PriceList prices, const std::string& icon, NotificationDelegate onClose,
    const std::string& confirmation)
{
    const auto data = TextData(content, title, icon);
    data->Prices = std::move(prices);
    const NotificationButton confirm{core::Loca::Get(confirmation), std::move(onConfirm)};
    return TextConfig(data, PopupFlag::Default, {{confirm}}, std::move(onClose));
}

ShowTextMessage::ShowTextMessage(const core::MessageBase& sender, const std::string& text,
    const std::string& title, const std::string& icon, std::optional<NotificationButtons> buttons,
    NotificationDelegate onClose, PriceOnButton priceOnButton)
    : ShowTextMessage(sender, text, title, icon, PopupFlag::Default, std::move(buttons), std::move(onClose))
{
    static_cast<StandardNotificationData&>(*Config.Data).HasPriceOnButton =
        priceOnButton == PriceOnButton::Yes;
}

ShowTextMessage::ShowTextMessage(const core::MessageBase& sender, const std::string& text,
    const std::string& title, const std::string& icon, PopupFlag additionalFlags,
    std::optional<NotificationButtons> buttons, NotificationDelegate onClose)
    : ShowPopupMessage(sender,
        TextConfig(TextData(text, title, icon), additionalFlags, std::move(buttons), std::move(onClose)))
{
}

ShowTextMessageYesNo::ShowTextMessageYesNo(const core::MessageBase& sender, const std::string& text,
    const std::string& title, const std::string& icon, NotificationDelegate onYes, PriceList prices,
    PopupFlag additionalFlags, Question question, NotificationDelegate onNo)
    : ShowPopupMessage(sender,
        QuestionConfig(TextData(text, title, icon), std::move(prices), additionalFlags, question,
            std::move(onYes), std::move(onNo)))
{
}

ShowTextMessageYesNo::ShowTextMessageYesNo(const core::MessageBase& sender, const std::string& text,
    const std::string& title, const engine::Ref<club::VOAvatar>& portrait, NotificationDelegate onYes,
    PriceList prices, PopupFlag additionalFlags, Question question)
    : ShowTextMessageYesNo(
        sender, text, title, "", std::move(onYes), std::move(prices), additionalFlags, question)
{
    static_cast<StandardNotificationData&>(*Config.Data).Portrait = portrait;
}

ShowErrorMessage::ShowErrorMessage(
    const core::MessageBase& sender, const std::string& text, const std::string& title)
    : ShowTextMessage(sender, text, title.empty() ? core::Loca::Get("general_error") : title, Icons::ERROR)
{
}

}
