#pragma once

#include "core/MessageBus.h"
#include "feedback/PopupMessages.h"
#include "ui/BaseWindow.h"

#include <string>

namespace economy {

// Closes the shop or the warehouse when a popup comes that is neither its own nor a plain text. The window
// keeps the subscription while it is shown.
inline engine::Subscription CloseForOtherPopups(
    ui::BaseWindow& window, core::IMessageBus& bus, const char* ownPopup)
{
    return bus.Subscribe<feedback::ShowPopupMessage>([&window, ownPopup](auto& message) {
        if (message.Config.Type != ownPopup && message.Config.Type != "StandardNotification")
            window.OnCloseClicked();
    });
}

}
