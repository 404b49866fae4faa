#pragma once

#include "core/MessageBus.h"
#include "feedback/popups/PopupMessages.h"
#include "park_view/marks/ContextMenuMessages.h"
#include "park_view/marks/PinConfig.h"
#include "ui/BaseWindow.h"

#include <array>

namespace economy {

// Closes the shop or the warehouse when the player turns to the grounds, or when a popup comes that is
// neither the window's own nor a plain text. The window keeps the subscriptions while it is shown.
inline std::array<engine::Subscription, 3> CloseWhenInterrupted(
    ui::BaseWindow& window, core::IMessageBus& bus, const char* ownPopup)
{
    const auto close = [&window](auto&) { window.OnCloseClicked(); };
    const auto isForeign = [ownPopup](auto& message) {
        return message.Config.Type != ownPopup && message.Config.Type != "StandardNotification";
    };
    return {bus.Subscribe<feedback::ShowPopupMessage>(close, isForeign),
        bus.Subscribe<park_view::ShowContextMenuMessage>(close),
        bus.Subscribe<park_view::PinClickedMessage>(close)};
}

}
