#include "tasks/TaskWindow.h"

#include "core/DateUtils.h"
#include "core/Localization.h"
#include "engine/canvas/Pointers.h"
#include "feedback/PriceDisplayConfig.h"
#include "model/tasks/TaskChanges.h"
#include "net/Changes.h"
#include "net/ClubChangedMessage.h"
#include "tasks/TaskManager.h"
#include "tasks/popups/TaskPopups.h"
#include "tasks/views/NewTaskViewModel.h"
#include "tasks/views/TaskViewModel.h"
#include "ui/Destinations.h"
#include "ui/Pieces.h"
#include "ui/lists/SwipeList.h"

namespace tasks {
namespace {

using core::Loca;

// An offer in the list, as styles/TaskOffer. A press is reported upwards as "OnTaskClicked".
class ActiveTaskListViewModel final : public NewTaskViewModel {
public:
    void SetData(const TaskRef& task, bool isSelected)
    {
        SetTask(task);
        _providerText->SetText(task->ProviderName());
        _toggle->SetOnSilently(isSelected);
        for (const engine::Handle<engine::Label>& label : {_providerText, _conditionText, _actionCount})
            label->SetColour(ui::StyleColour(isSelected ? "text" : "ink"));
    }

    static const engine::Table kTable;

private:
    // The window decides which row is on, so a press on the chosen one leaves it so.
    void OnToggleChanged(bool) { GetObject().SendUpwards("OnTaskClicked", TaskRef(Task())); }

    engine::Handle<engine::Toggle> _toggle;
    engine::Handle<engine::Label> _providerText, _conditionText, _actionCount;
};

// The sponsors' offers, one task in full beside them, and the club's slots below.
class TaskWindow final : public ui::WindowFor<TaskWindowAction> {
public:
    static const engine::Table kTable;

private:
    void Init() override
    {
        BaseWindow::Init();
        On<TasksChangedMessage>([this](auto&) { Refresh(); });
        On<TasksReceivedFromBackendMessage>([this](auto&) { Refresh(ui::ListPlace::Start); });
        On<TaskAcceptedMessage>([this](auto& message) {
            if (_selected && _selected->Id() == message.Task->Id)
                OnTaskClicked({});
        });
        On<net::ClubChangedMessage>([this](auto&) { RefreshAcceptButton(); });
        _rerollPrice->SetPrice(RerollTasksRequest().Price(_changes->Club()).First());
        OnWindowActionChanged();
        StartTimer(1);
    }

    void OnWindowActionChanged() override
    {
        _selected = _windowAction ? _windowAction->SelectedTask : nullptr;
        Refresh(ui::ListPlace::Start);
    }

    void OnTimerTick() override
    {
        const auto seconds = static_cast<double>(NextDailyTasksTime().GetRemainingSeconds());
        _remainingTime->SetText(Loca::Get("label_task_window_incoming_task",
            {{"time", core::DateUtils::timeSpanString(seconds, core::ShowSeconds::Always)}}));
    }

    // The chosen task stays as long as it is offered or started. After that the first offer takes its place.
    void Refresh(ui::ListPlace place = ui::ListPlace::Keep)
    {
        const bool isWaiting = _taskManager->IsRerolling();
        const Tasks offers = isWaiting ? Tasks() : _taskManager->GetTasks(TaskState::Active);
        _selected = _selected && !isWaiting ? _taskManager->GetTask(_selected->Id()) : nullptr;
        if (!_selected || _selected->Record().State == TaskState::Redeemed)
            _selected = offers.empty() ? nullptr : offers.front();

        _activeTasksListConfig->Show<ActiveTaskListViewModel>(
            offers, [this](auto& row, auto& offer) { row.SetData(offer, offer == _selected); }, place);
        _noOffers->SetActive(offers.empty() && !isWaiting);
        _activeTasksLoadingIndicator->SetActive(isWaiting);
        _rerollButton->SetInteractable(!isWaiting);
        _activeTaskPreview->SetTask(_selected);
        RefreshAcceptButton();
    }

    void RefreshAcceptButton()
    {
        const bool hasRoom = HasFreeTaskSlot(_changes->Club());
        _acceptButton->GetObject().SetActive(_selected && _selected->Record().IsOffer());
        _acceptButton->SetInteractable(hasRoom);
        _acceptCaption->SetText(Loca::Get(hasRoom ? "accept_task" : "task_slots_full_title"));
        _acceptCaption->SetColour(ui::StyleColour(hasRoom ? "on_primary" : "text"));
    }

    void OnTaskClicked(const TaskRef& task)
    {
        _selected = task;
        Refresh();
    }

    // The free places call this, too. It shows the first offer if the shown task has been started already.
    void AcceptTask()
    {
        if (_selected && _selected->Record().IsOffer())
            _taskManager->AcceptTask(*_selected);
        else if (const Tasks offers = _taskManager->GetTasks(TaskState::Active); !offers.empty())
            OnTaskClicked(offers.front());
        engine::Pointers::IgnoreDoubleClick(); // The button now accepts the next offer.
    }

    // Career steps and challenges start without a free place, so there may be more tasks than places.
    void ExplainFullSlots()
    {
        const int surplus = CountStartedTasks(_changes->Club()) - _taskManager->TaskLimit();
        ShowPopup(Loca::Get(surplus > 0 ? "task_slots_full_text_beyond" : "task_slots_full_text",
                      {{"amount", surplus + 1}}),
            Loca::Get("task_slots_full_title"), "icon_tasks");
    }

    void RerollTasks()
    {
        AskToReroll([self = engine::Handle(this)] {
            if (self)
                self->Refresh();
        });
    }

    void OnTaskBuyTime(const TaskRef& challenge) { AskToExtend(challenge); }

    engine::Handle<ui::SwipeListConfig> _activeTasksListConfig;
    engine::Handle<TaskViewModel> _activeTaskPreview;
    engine::Handle<engine::Object> _activeTasksLoadingIndicator, _noOffers;
    engine::Handle<engine::Button> _rerollButton, _acceptButton;
    engine::Handle<feedback::PriceDisplayConfig> _rerollPrice;
    engine::Handle<engine::Label> _acceptCaption, _remainingTime;
    TaskRef _selected;
    core::EnsuredService<net::IChanges> _changes;
    core::EnsuredService<ITaskManager> _taskManager;
};

const engine::Table ActiveTaskListViewModel::kTable =
    engine::Describe<ActiveTaskListViewModel, NewTaskViewModel>("ActiveTaskListViewModel",
        {
            {"Toggle", &ActiveTaskListViewModel::_toggle},
            {"ProviderText", &ActiveTaskListViewModel::_providerText},
            {"ConditionText", &ActiveTaskListViewModel::_conditionText},
            {"ActionCount", &ActiveTaskListViewModel::_actionCount},
        },
        {{"OnToggleChanged", &ActiveTaskListViewModel::OnToggleChanged}});

const engine::Table TaskWindow::kTable = engine::Describe<TaskWindow, ui::BaseWindow>("TaskWindow",
    {
        {"ActiveTasksListConfig", &TaskWindow::_activeTasksListConfig},
        {"ActiveTaskPreview", &TaskWindow::_activeTaskPreview},
        {"ActiveTasksLoadingIndicator", &TaskWindow::_activeTasksLoadingIndicator},
        {"NoOffers", &TaskWindow::_noOffers},
        {"RerollButton", &TaskWindow::_rerollButton},
        {"RerollPrice", &TaskWindow::_rerollPrice},
        {"AcceptButton", &TaskWindow::_acceptButton},
        {"AcceptCaption", &TaskWindow::_acceptCaption},
        {"RemainingTime", &TaskWindow::_remainingTime},
    },
    {
        {"OnTaskClicked", &TaskWindow::OnTaskClicked},
        {"OnTaskBuyTime", &TaskWindow::OnTaskBuyTime},
        {"AcceptTask", &TaskWindow::AcceptTask},
        {"ExplainFullSlots", &TaskWindow::ExplainFullSlots},
        {"RerollTasks", &TaskWindow::RerollTasks},
    });

}

void OpenTaskWindow(core::IMessageBus& bus, const TaskRef& selected)
{
    const auto action = engine::MakeRef<TaskWindowAction>();
    action->SelectedTask = selected;
    ui::OpenWindow(bus, "TaskWindow", action);
}

}
