#include "tasks/TaskReminders.h"

#include "app/reminders/PushNotificationsManager.h"
#include "core/Localization.h"
#include "tasks/TaskManager.h"

namespace tasks {

using app::PushNotificationType;
using core::Loca;

void TaskReminders::ScheduleExpiries(const Tasks& tasks)
{
    for (const TaskRef& task : tasks)
        ScheduleExpiry(*task);
}

void TaskReminders::ScheduleNewDailyTasks()
{
    _pushNotifications->SendNotification(PushNotificationType::NewDailyTask,
        Loca::Get("push_notification_daily_task_title"), Loca::Get("push_notification_daily_task_text"),
        NextDailyTasksTime().DateTime());
}

void TaskReminders::ScheduleExpiry(const Task& task)
{
    const VOTask& record = task.Record();
    if (!record.RunsAgainstTheClock() && !(record.IsOffer() && record.ChallengeExpirationTime))
        return;
    _pushNotifications->SendNotification(PushNotificationType::TaskExpired,
        Loca::Get("push_notification_task_expired_title"),
        Loca::Get("push_notification_task_expired_content", {{"taskName", task.Name()}}),
        record.ChallengeExpirationTime.DateTime(), task.Id());
}

void TaskReminders::CancelExpiry(const Task& task)
{
    if (task.Record().ChallengeExpirationTime)
        _pushNotifications->CancelNotification(PushNotificationType::TaskExpired, task.Id());
}

}
