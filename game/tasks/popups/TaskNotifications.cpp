/*
 * Defines four popups around a single task. Three of them derive from TaskNotification, which sets
 * the icon given to its constructor, passes the task to a TaskViewModel and takes over the close
 * callback; they differ in icon, sound and what closing does. TaskProgressedNotification stands
 * apart, with its own data type and a NewTaskViewModel.
 */
#include "feedback/popups/BaseNotification.h"
#include "feedback/sound/Sounds.h"
#include "tasks/TaskManager.h"
#include "tasks/popups/TaskPopups.h"
#include "tasks/views/NewTaskViewModel.h"
#include "tasks/views/TaskViewModel.h"

// The popups that show one task below their text.
namespace tasks {
namespace {

constexpr const char* kClockIcon = "icon_clock";
constexpr const char* kTasksIcon = "icon_tasks";

class TaskNotification : public feedback::AbstractNotification<TaskNotificationData> {
public:
    static const engine::Table kTable;

protected:
    // The pointer is kept, not the text, so it has to point to a string that outlives the popup,
    // as the constants above do.
    explicit TaskNotification(const char* icon)
        : _icon(icon)
    {
    }

    void ProcessData(const TaskNotificationData& data) override
    {
        _frame->SetIcon(_icon);
        _taskView->SetTask(data.Task);
        _onClose = data.OnClose;
    }

private:
    const char* _icon;
    engine::Handle<TaskViewModel> _taskView;
};

// An offer. It counts as read once the player has closed it.
class AcceptTaskNotification final : public TaskNotification {
public:
    AcceptTaskNotification()
        : TaskNotification(kTasksIcon)
    {
    }

    static const engine::Table kTable;

private:
    void ProcessData(const TaskNotificationData& data) override
    {
        TaskNotification::ProcessData(data);
        // Replaces the callback that the base has just set, and so runs the caller's own first, if
        // there is one, before the task is marked read. The closure copies the task reference and
        // the callback, because data is only lent to this method.
        _onClose = [task = data.Task, onClose = data.OnClose](feedback::INotification& popup) {
            if (onClose)
                onClose(popup);
            core::EnsuredService<ITaskManager>()->SetTaskRead(*task);
        };
    }

    void LateInit() override
    {
        TaskNotification::LateInit();
        feedback::Sounds::PlaySound(feedback::Sounds::NEW_TASK);
    }
};

class FailedTaskNotification final : public TaskNotification {
public:
    FailedTaskNotification()
        : TaskNotification(kClockIcon)
    {
    }

    static const engine::Table kTable;
};

// A running challenge, with the way to more time.
class ChallengeNotification final : public TaskNotification {
public:
    ChallengeNotification()
        : TaskNotification(kClockIcon)
    {
    }

    static const engine::Table kTable;
};

class TaskProgressedNotification final
    : public feedback::AbstractNotification<TaskProgressedNotificationData> {
public:
    static const engine::Table kTable;

private:
    void ProcessData(const TaskProgressedNotificationData& data) override
    {
        _frame->SetIcon(kTasksIcon);
        // An empty title in the data falls back to the name of the task.
        _frame->SetTitle(data.Title.empty() ? data.Task->Name() : data.Title);
        _task->SetTask(data.Task);
        _onClose = data.OnClose;
    }

    engine::Handle<NewTaskViewModel> _task;
};

// The derived tables name TaskNotification as their base and list no TaskView of their own, so the
// binding of the shared view stands only here.
const engine::Table TaskNotification::kTable = engine::Describe<TaskNotification, feedback::BaseNotification>(
    "TaskNotification", {{"TaskView", &TaskNotification::_taskView}});

const engine::Table AcceptTaskNotification::kTable =
    engine::Describe<AcceptTaskNotification, TaskNotification>("AcceptTaskNotification");

const engine::Table FailedTaskNotification::kTable =
    engine::Describe<FailedTaskNotification, TaskNotification>("FailedTaskNotification");

const engine::Table ChallengeNotification::kTable =
    engine::Describe<ChallengeNotification, TaskNotification>("ChallengeNotification");

const engine::Table TaskProgressedNotification::kTable =
    engine::Describe<TaskProgressedNotification, feedback::BaseNotification>(
        "TaskProgressedNotification", {{"Task", &TaskProgressedNotification::_task}});

}
}
