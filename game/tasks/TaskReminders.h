#pragma once

#include "core/Services.h"
#include "tasks/Task.h"

namespace app {
class IPushNotificationsManager;
}

namespace tasks {

// Reminds the player of the sponsors' next offers and of the end of each open challenge. The push manager
// drops what he has switched off.
class TaskReminders {
public:
    explicit TaskReminders(core::Service<app::IPushNotificationsManager> pushNotifications)
        : _pushNotifications(pushNotifications)
    {
    }

    void ScheduleNewDailyTasks();
    void ScheduleExpiries(const Tasks& tasks);
    // These two do nothing for a task without a clock.
    void ScheduleExpiry(const Task& task);
    void CancelExpiry(const Task& task);

private:
    core::Service<app::IPushNotificationsManager> _pushNotifications;
};

}
