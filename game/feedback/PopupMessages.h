#pragma once

#include "core/MessageBus.h"
#include "feedback/NotificationData.h"

#include <optional>
#include <string>
#include <vector>

namespace feedback {

NAMED_ENUM(NotificationButtonType, Standard, Positive, Negative)

struct NotificationButton {
    std::string Label; // in the player's language
    NotificationDelegate OnClick; // before the popup closes; may be empty
    NotificationButtonType Type{};
};

// What a popup needs: its class, its buttons and what it shows.
struct NotificationConfig {
    std::string Type;
    std::vector<NotificationButton> Buttons;
    engine::Ref<INotificationData> Data;
};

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

struct CloseCurrentPopupMessage : core::MessageBase {
    bool ClearQueue; // and with it all that wait
};

struct PopupClosedMessage : core::MessageBase {
    std::string PopupType; // the class of the popup
};

// The standard popup. Unless it is given buttons it has one that says OK.
struct ShowTextMessage : ShowPopupMessage {
    ShowTextMessage(const core::MessageBase& sender, const std::string& text, const std::string& title,
        const std::string& icon, std::optional<std::vector<NotificationButton>> buttons = {},
        NotificationDelegate onClose = {});
};

// The standard popup with an error icon and an OK button. Without a title it says "error".
struct ShowErrorMessage : ShowTextMessage {
    ShowErrorMessage(const core::MessageBase& sender, const std::string& text, const std::string& title = {});
};

}
