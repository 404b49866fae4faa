#include "tasks/TaskManager.h"
#include "tasks/popups/TaskPopups.h"
#include "tasks/views/TaskViewModel.h"
#include "ui/lists/ListProvider.h"

namespace tasks {
namespace {

// A started challenge with the time that is left. A press is reported upwards as "OnShowChallenge".
class ChallengeButton final : public TaskViewModel {
public:
    static const engine::Table kTable;

private:
    void OnPressed() { GetObject().SendUpwards("OnShowChallenge", _task); }
};

// A button on the main window for each started challenge.
class ChallengeButtons final : public ui::ViewModelBehavior {
public:
    static const engine::Table kTable;

private:
    void Init() override
    {
        ViewModelBehavior::Init();
        On<TasksChangedMessage>([this](auto&) { Refresh(); });
        Refresh();
    }

    void Refresh()
    {
        Tasks challenges = _taskManager.Ensured() ? _taskManager->GetTasks(TaskState::Started) : Tasks();
        std::erase_if(challenges, [](const TaskRef& task) { return !task->Record().IsChallenge(); });
        _buttonList->Show<ChallengeButton>(
            challenges, [](auto& button, auto& task) { button.SetTask(task); });
    }

    void OnShowChallenge(const TaskRef& challenge)
    {
        _bus->Publish(feedback::ShowPopupMessage(this, CreateChallengeNotification(challenge)));
    }

    engine::Handle<ui::ListConfig> _buttonList;
    core::EnsuredService<ITaskManager> _taskManager;
};

const engine::Table ChallengeButton::kTable = engine::Describe<ChallengeButton, TaskViewModel>(
    "ChallengeButton", {}, {{"OnPressed", &ChallengeButton::OnPressed}});

const engine::Table ChallengeButtons::kTable = engine::Describe<ChallengeButtons, ui::ViewModelBehavior>(
    "ChallengeButtons", {{"ButtonList", &ChallengeButtons::_buttonList}},
    {{"OnShowChallenge", &ChallengeButtons::OnShowChallenge}});

}
}
