#pragma once

#include "feedback/popups/PopupMessages.h"
#include "tasks/Task.h"

#include <functional>

// What the popups of tasks show, and how they are asked for.
namespace tasks {

// The base of the data of popups about one task.
struct TaskNotificationData : feedback::BaseNotificationData {
    TaskRef Task;
    feedback::NotificationDelegate OnClose;
};

// The base of those of which the queue holds one for each task, whatever their texts.
struct OncePerTaskNotificationData : TaskNotificationData {
    bool Equals(const BaseNotificationData& other) const override;
};

struct AcceptTaskNotificationData : OncePerTaskNotificationData { };
struct RedeemTaskNotificationData : OncePerTaskNotificationData { };
struct TaskProgressedNotificationData : OncePerTaskNotificationData { };
struct FailedTaskNotificationData : TaskNotificationData { };
struct ChallengeNotificationData : TaskNotificationData { };

// It names no tasks: the popup looks for the unseen ones when its turn has come.
struct NewTasksStartedNotificationData : feedback::StandardNotificationData { };

feedback::NotificationConfig CreateAcceptTaskNotification(const TaskRef& offer);
feedback::NotificationConfig CreateRedeemNotification(const TaskRef& task); // Closing it pays.
feedback::NotificationConfig CreateFailedNotification(const TaskRef& challenge);
feedback::NotificationConfig CreateChallengeNotification(const TaskRef& challenge);
feedback::NotificationConfig CreateStartedTasksNotification();

// These ask the player first, and do it when he agrees.
void AskToDecline(const TaskRef& task);
void AskToReroll(std::function<void()> begun); // `begun` runs after he has agreed.
void AskToUnlockSlot();
void AskToExtend(const TaskRef& challenge);

}
