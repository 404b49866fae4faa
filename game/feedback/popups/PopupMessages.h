#pragma once

#include "core/MessageBus.h"
#include "feedback/popups/NotificationData.h"

#include <optional>
#include <string>
#include <vector>

namespace feedback {

// Return presses the primary button, else the positive one, else the first. Positive buttons are green and
// negative ones red. Of the others, the one that Return presses is yellow.
NAMED_ENUM(NotificationButtonType, Standard, Positive, Negative, Primary)

struct NotificationButton {
    std::string Label; // in the player's language
    NotificationDelegate OnClick; // before the popup closes; may be empty
    NotificationButtonType Type{};
};
using NotificationButtons = std::vector<NotificationButton>;

// The class of a popup, its buttons and the data that it shows.
struct NotificationConfig {
    std::string Type;
    NotificationButtons Buttons;
    engine::Ref<INotificationData> Data;
};

// Returns the standard popup with one button, which confirms. `confirmation` is the key of the button's text.
NotificationConfig CreatePopupNotificationConfig(const std::string& title, const std::string& content,
    NotificationDelegate onConfirm, PriceList prices, const std::string& icon, NotificationDelegate onClose,
    const std::string& confirmation);

// Asks for a popup; it appears when its turn has come.
struct ShowPopupMessage : core::MessageBase {
    using Channel = ShowPopupMessage;

    ShowPopupMessage(const core::MessageBase& sender, NotificationConfig config)
        : MessageBase(sender)
        , Config(std::move(config))
    {
    }

    NotificationConfig Config;
};

// Beside a price on one of its buttons, a popup shows what the player has.
enum class PriceOnButton { No, Yes };

// The standard popup. Unless it is given buttons it has one that says OK.
struct ShowTextMessage : ShowPopupMessage {
    ShowTextMessage(const core::MessageBase& sender, const std::string& text, const std::string& title,
        const std::string& icon, std::optional<NotificationButtons> buttons = {},
        NotificationDelegate onClose = {}, PriceOnButton priceOnButton = PriceOnButton::No);
    ShowTextMessage(const core::MessageBase& sender, const std::string& text, const std::string& title,
        const std::string& icon, PopupFlag additionalFlags, std::optional<NotificationButtons> buttons = {},
        NotificationDelegate onClose = {});
};

// An offer costs its prices. For a loss the player gets them, and Return says no to it.
enum class Question { Offer, Loss };

// The standard popup with a question; the buttons say yes and no.
struct ShowTextMessageYesNo : ShowPopupMessage {
    ShowTextMessageYesNo(const core::MessageBase& sender, const std::string& text, const std::string& title,
        const std::string& icon, NotificationDelegate onYes, PriceList prices = {},
        PopupFlag additionalFlags = PopupFlag::Default, Question question = Question::Offer,
        NotificationDelegate onNo = {});
    // This question is about a footballer, whose portrait it shows.
    ShowTextMessageYesNo(const core::MessageBase& sender, const std::string& text, const std::string& title,
        const engine::Ref<club::VOAvatar>& portrait, NotificationDelegate onYes, PriceList prices = {},
        PopupFlag additionalFlags = PopupFlag::Default, Question question = Question::Offer);
};

// The standard popup with an error icon and an OK button. Without a title it says "error".
struct ShowErrorMessage : ShowTextMessage {
    ShowErrorMessage(const core::MessageBase& sender, const std::string& text, const std::string& title = {});
};

// Closes the open popup at once, without its closing action.
struct CloseCurrentPopupMessage : core::MessageBase {
    bool ClearQueue; // The popups that wait are dropped too.
};

// Tells that a situation begins or ends. While any lasts, only popups that are allowed in it appear.
struct SetPopupManagerFlagMessage : core::MessageBase {
    PopupFlag Flag;
    bool EnableFlag;
};

struct PopupOpenedMessage : core::MessageBase {
    std::string PopupType; // the class of the popup
};

struct PopupClosedMessage : core::MessageBase {
    std::string PopupType;
};

}
