#include "app/reminders/Reminder.h"

#include "core/Localization.h"

#include <utility>

namespace app {

void Reminder::Set(const core::EpochTime& moment)
{
    if (std::exchange(_moment, moment) == moment)
        return;
    if (moment)
        _notifications->SendNotification(
            _type, core::Loca::Get(_texts + "_title"), core::Loca::Get(_texts + "_text"), moment.DateTime());
    else
        _notifications->CancelNotification(_type);
}

}
