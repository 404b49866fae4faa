#pragma once

#include "feedback/popups/PopupMessages.h"

namespace feedback {

// A popup's button that shows a price and hands it to its action. It adds no member, so it may be copied into
// NotificationButtons.
struct PriceNotificationButton : NotificationButton {
    using PriceNotificationDelegate = std::function<void(INotification&, const economy::VOPrice&)>;

    PriceNotificationButton(const economy::VOPrice& price, PriceNotificationDelegate action);
};

}
