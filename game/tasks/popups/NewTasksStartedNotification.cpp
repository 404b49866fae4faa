/*
 * Announces started tasks whose record is not yet marked as read. ProcessData filters the
 * manager's tasks, sizes the list to its rows, shows them and then marks them read, so that a
 * later popup leaves them out. The task limit goes into the text as a token, and a help overlay,
 * hidden at first, can be opened over the popup.
 */
#include "feedback/popups/BaseNotification.h"
#include "feedback/sound/Sounds.h"
#include "tasks/TaskManager.h"
#include "tasks/views/NewTaskViewModel.h"
#include "ui/lists/SwipeList.h"
#include "ui/text/LocalizedLabel.h"

#include <algorithm>

namespace tasks {
namespace {

constexpr float kRowPitch = 96, kRowGap = 12;
constexpr float kMostRows = 4.5f; // The cut row shows that there are more.

// Lists the started tasks that the player has not seen yet. After that he has.
class NewTasksStartedNotification final
    : public feedback::AbstractNotification<feedback::StandardNotificationData>,
      public ui::ILocaTokenProvider {
public:
    core::LocaTokens LocaTokens() const override
    {
        return {{"max_started_tasks", _taskManager->TaskLimit()}};
    }

    static const engine::Table kTable;

private:
    void ProcessData(const feedback::StandardNotificationData&) override
    {
        Tasks unseen = _taskManager->GetTasks(TaskState::Started);
        std::erase_if(unseen, [](const TaskRef& task) { return task->Record().Read; });
        _frame->SetIcon("icon_tasks");
        _frame->SetTitle(core::Loca::Get("popup_new_tasks_title"));
        _frame->SetText(core::Loca::Get("popup_new_tasks_text", LocaTokens()));
        HideHelp();

        // Three tasks give 3 * 96 - 12 = 276, because the last row needs no gap below it; ten are
        // cut to 4.5 rows and 420. With no task the result would be -12, which the max turns into
        // 0.
        const float rows = std::min(static_cast<float>(unseen.size()), kMostRows);
        _taskList->GetObject().SetActive(!unseen.empty());
        engine::Rect::Of(_taskList->GetObject())
            .SetSize({engine::Rect::kFit, std::max(0.0f, rows * kRowPitch - kRowGap)});
        _taskList->Show<NewTaskViewModel>(unseen, [](auto& row, auto& task) { row.SetTask(task); });
        // Marking comes after Show and works on the list filtered above, so the tasks that were
        // shown are the very ones that are marked.
        for (const TaskRef& task : unseen)
            _taskManager->SetTaskRead(*task);
    }

    void LateInit() override
    {
        BaseNotification::LateInit();
        feedback::Sounds::PlaySound(feedback::Sounds::NEW_TASK);
    }

    void ShowHelp() { _helpOverlay->SetActive(true); }
    void HideHelp() { _helpOverlay->SetActive(false); }

    engine::Handle<ui::SwipeListConfig> _taskList;
    engine::Handle<engine::Object> _helpOverlay;
    core::EnsuredService<ITaskManager> _taskManager;
};

const engine::Table NewTasksStartedNotification::kTable =
    engine::Describe<NewTasksStartedNotification, feedback::BaseNotification>("NewTasksStartedNotification",
        {{"TaskList", &NewTasksStartedNotification::_taskList},
            {"HelpOverlay", &NewTasksStartedNotification::_helpOverlay}},
        {{"ShowHelp", &NewTasksStartedNotification::ShowHelp},
            {"HideHelp", &NewTasksStartedNotification::HideHelp}});

}
}
