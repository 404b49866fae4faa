#pragma once

#include "app/reminders/PushNotificationsManager.h"
#include "model/core/EpochTime.h"

#include <optional>
#include <string>

namespace app {

// The one reminder of a type, whose moment follows the club. Its owner sets it after every change, and it is
// scheduled anew only when the moment has moved.
class Reminder {
public:
    // Its texts have the keys TEXTS_title and TEXTS_text.
    Reminder(PushNotificationType type, std::string texts)
        : _type(type)
        , _texts(std::move(texts))
    {
    }

    void Set(const core::EpochTime& moment); // An empty moment cancels it.

private:
    PushNotificationType _type;
    std::string _texts;
    std::optional<core::EpochTime> _moment; // It is unknown at first, because the last run may have left one.
    core::EnsuredService<IPushNotificationsManager> _notifications;
};

}
