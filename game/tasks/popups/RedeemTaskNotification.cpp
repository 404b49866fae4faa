/*
 * Shows a finished task with its reward and lets the reward fly off when the popup closes.
 * ProcessData hands the task to the view, and Cards gives the base class that view's action to
 * play.
 */
#include "tasks/popups/CollectingNotification.h"
#include "tasks/popups/TaskPopups.h"
#include "tasks/views/NewTaskViewModel.h"
#include "triggers/ConditionDisplay.h"

namespace tasks {
namespace {

// A sponsor is content, and says so. His rewards are booked when it closes.
class RedeemTaskNotification final : public CollectingNotification<RedeemTaskNotificationData> {
public:
    static const engine::Table kTable;

private:
    void ProcessData(const RedeemTaskNotificationData& data) override
    {
        const Task::ConditionRef condition = data.Task->FirstCondition();
        _frame->SetIcon(data.Task->ProviderIcon());
        // The condition's text gets a line of its own above the redeem text. A task without a
        // condition shows the redeem text alone.
        const std::string done = condition ? triggers::DisplayOf(condition->Template()).TaskText + "\n" : "";
        _frame->SetText(done + data.Task->RedeemText());
        _task->SetTask(data.Task);
        _onClose = data.OnClose;
    }

    std::vector<triggers::ActionViewModel*> Cards() const override { return {&_task->Action()}; }

    engine::Handle<NewTaskViewModel> _task;
};

const engine::Table RedeemTaskNotification::kTable =
    engine::Describe<RedeemTaskNotification, feedback::BaseNotification>(
        "RedeemTaskNotification", {{"Task", &RedeemTaskNotification::_task}});

}
}
