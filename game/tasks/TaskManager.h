#pragma once

#include "core/Services.h"
#include "feedback/popups/PopupPreviewManager.h"
#include "tasks/TaskMessages.h"

#include <memory>

namespace app {
class IPushNotificationsManager;
}
namespace economy {
class IPaymentManager;
}
namespace feedback {
class ISystemlog;
}
namespace guidance {
class IDialogueManager;
}
namespace park {
class ParkSimulator;
}

namespace tasks {

inline constexpr const char* SETTINGS_FOLLOWED_TASKS = "followed_tasks";

// Follows the tasks of the club's record. It offers the reward of each that is finished, ends the challenges
// whose time has run out, and adds sounds, dialogues and reminders to what the changes tell.
class ITaskManager : public core::IService, public feedback::IPopupPreviewHandler {
public:
    virtual const Tasks& GetTasks() const = 0; // in the order of the record
    Tasks GetTasks(TaskState state) const;
    // These two return an empty Ref when there is no such task.
    virtual TaskRef GetTask(const core::MongoId& id) const = 0;
    virtual TaskRef GetTaskByTemplateId(const core::MongoId& templateId) const = 0;
    virtual const std::vector<engine::Ref<VOTaskTemplate>>& DailyTasks() const = 0;
    virtual int TaskLimit() const = 0;

    // These do nothing for a task that no longer allows it. Accepting and declining an offer wait while an
    // answer of the server is under way that may take it away.
    virtual void AcceptTask(const Task& task) = 0;
    virtual void DeclineTask(const Task& task) = 0;
    virtual void RedeemTask(const Task& task) = 0;
    virtual void SetTaskRead(const Task& task) = 0;
    virtual void ToggleFollowTask(const Task& task, bool follow) = 0;

    // Pays for other offers, or tells the player why he cannot have them.
    virtual void RerollTasks() = 0;
    virtual bool IsRerolling() const = 0; // until TasksReceivedFromBackendMessage
    // Asks the server for an offer of that daily template. Only a development run may.
    virtual void CreateDailyTask(const core::MongoId& dailyTemplateId) = 0;
};

// Returns when the sponsors come next, which is at midnight UTC by the server's clock.
core::EpochTime NextDailyTasksTime();

std::unique_ptr<ITaskManager> MakeTaskManager(core::Service<core::IMessageBus>, core::Service<net::IChanges>,
    core::Service<economy::IPaymentManager>, core::Service<park::ParkSimulator>,
    core::Service<feedback::ISystemlog>, core::Service<guidance::IDialogueManager>,
    core::Service<app::IPushNotificationsManager>);

}
