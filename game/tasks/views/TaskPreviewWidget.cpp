#include "feedback/effects/EffectsHelper.h"
#include "tasks/TaskManager.h"
#include "triggers/ConditionViewModel.h"
#include "ui/lists/ListProvider.h"

#include <algorithm>

namespace tasks {
namespace {

constexpr float kFullBarShown = 0.25f; // seconds until its row goes

// What is still open in the followed tasks, the newest task first. Its object is all the room that it has,
// and it shows as many rows as fit there above the buttons of the challenges.
class TaskPreviewWidget final : public ui::ViewModelBehavior {
public:
    void LateUpdate(float) override
    {
        const float room = engine::Rect::Of(GetObject()).Size().y - _below->Size().y;
        if (const int fitting = std::max(0, static_cast<int>(room / _rowPitch)); fitting != _fitting) {
            _fitting = fitting;
            Refresh();
        }
    }

    static const engine::Table kTable;

private:
    struct Row {
        Task::ConditionRef Condition;
        bool HasClock;
    };

    void Init() override
    {
        ViewModelBehavior::Init();
        On<TasksChangedMessage>([this](auto&) { Refresh(); });
        On<TaskFollowingChangedMessage>([this](auto&) { Refresh(); });
        On<TaskConditionFulfilledMessage>([this](auto& message) { OnFulfilled(message.ChangedCondition); });
        Refresh();
    }

    void Refresh()
    {
        std::vector<Row> rows;
        Tasks started = _taskManager.Ensured() ? _taskManager->GetTasks(TaskState::Started) : Tasks();
        std::ranges::reverse(started);
        for (const TaskRef& task : started) {
            for (const Task::ConditionRef& condition : task->Conditions()) {
                if (task->Follow && !task->MayFulfill() && !condition->Fulfilled()
                    && std::ssize(rows) < _fitting)
                    rows.push_back({condition, task->Record().IsChallenge()});
            }
        }
        _conditionList->Show<triggers::ConditionViewModel>(rows,
            [](auto& view, const Row& row) { view.SetData(row.Condition, {.ShowClock = row.HasClock}); });
    }

    void OnFulfilled(const Task::ConditionRef& condition)
    {
        for (const auto* const row : _conditionList->Rows<triggers::ConditionViewModel>()) {
            if (row->Condition() == condition)
                StartRoutine(Celebrate(row->GetObject().Transform().Position()));
        }
    }

    engine::Routine Celebrate(glm::vec3 position)
    {
        co_await engine::RealSeconds(kFullBarShown);
        feedback::EffectsHelper::PlayParticles(*_bus.Service(), "InputModeFinishedEffect", position);
        Refresh();
    }

    engine::Handle<ui::ListConfig> _conditionList;
    engine::Handle<engine::Rect> _below;
    float _rowPitch = 64; // the height of a row with its gap
    int _fitting = 0;
    core::EnsuredService<ITaskManager> _taskManager;
};

const engine::Table TaskPreviewWidget::kTable =
    engine::Describe<TaskPreviewWidget, ui::ViewModelBehavior>("TaskPreviewWidget",
        {
            {"ConditionList", &TaskPreviewWidget::_conditionList},
            {"Below", &TaskPreviewWidget::_below},
            {"RowPitch", &TaskPreviewWidget::_rowPitch},
        });

}
}
