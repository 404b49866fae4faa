#pragma once

#include "feedback/popups/NotificationData.h"

namespace app {

// The data of the popup that asks for the name.
struct ChangeUserNameNotificationData : feedback::StandardNotificationData {
    bool AllowAbort = false;
};

}
