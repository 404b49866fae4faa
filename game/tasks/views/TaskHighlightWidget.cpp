#include "tasks/TaskManager.h"
#include "ui/Pieces.h"
#include "ui/ViewModelBehavior.h"
#include "ui/widgets/BadgeNumber.h"

#include <algorithm>

namespace tasks {
namespace {

// Counts the ordinary tasks whose reward waits, on the button that leads to them.
class TaskHighlightWidget final : public ui::ViewModelBehavior {
public:
    static const engine::Table kTable;

private:
    void Init() override
    {
        ViewModelBehavior::Init();
        On<TasksChangedMessage>([this](auto&) { Refresh(); });
        On<TaskFinishableMessage>([this](auto&) { Refresh(); });
        Refresh();
    }

    void Refresh()
    {
        const auto count = std::ranges::count_if(
            _taskManager.Ensured() ? _taskManager->GetTasks() : Tasks(), [](const TaskRef& task) {
                return task->MayFulfill() && task->Record().TaskType == TaskType::Task;
            });
        ui::SetShown(_effect, count > 0);
        _finishedQuestIndicator->SetActive(count > 0);
        _finishedQuestIndicator->SetCount(static_cast<int>(count));
    }

    engine::Handle<ui::BadgeNumber> _finishedQuestIndicator;
    engine::Handle<engine::Object> _effect;
    core::EnsuredService<ITaskManager> _taskManager;
};

const engine::Table TaskHighlightWidget::kTable =
    engine::Describe<TaskHighlightWidget, ui::ViewModelBehavior>("TaskHighlightWidget",
        {{"FinishedQuestIndicator", &TaskHighlightWidget::_finishedQuestIndicator},
            {"Effect", &TaskHighlightWidget::_effect}});

}
}
