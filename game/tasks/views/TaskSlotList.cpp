#include "core/Localization.h"
#include "engine/base/Text.h"
#include "feedback/PriceDisplayConfig.h"
#include "model/tasks/TaskChanges.h"
#include "net/Changes.h"
#include "net/ClubChangedMessage.h"
#include "tasks/TaskManager.h"
#include "tasks/popups/TaskPopups.h"
#include "tasks/views/TaskViewModel.h"
#include "ui/Pieces.h"
#include "ui/lists/ListProvider.h"

#include <optional>

namespace tasks {
namespace {

struct TaskSlotData {
    TaskRef Task;
    bool Locked = false;
    std::optional<economy::VOPrice> Price; // Only the first locked slot has one.
};

// One place for a started task, as styles/TaskCard or styles/TaskSlot. It reports its buttons upwards.
class TaskSlotViewModel final : public engine::Component {
public:
    void SetData(const TaskSlotData& data)
    {
        _task->SetTask(data.Task);
        _emptyState->SetActive(!data.Task && !data.Locked);
        _unlockableState->SetActive(data.Locked && data.Price);
        _lockedState->SetActive(data.Locked && !data.Price);
        _price->SetPrice(data.Price);
    }

    static const engine::Table kTable;

private:
    void AcceptTaskClicked() { GetObject().SendUpwards("AcceptTask"); }
    void AcceptedTaskClicked() { GetObject().SendUpwards("OnTaskClicked", _task->Task()); }
    void DeclineTaskClicked() { GetObject().SendUpwards("DeclineTask", _task->Task()); }
    void UnlockSlotClicked() { GetObject().SendUpwards("UnlockSlot"); }

    engine::Handle<TaskViewModel> _task;
    engine::Handle<engine::Object> _emptyState, _unlockableState, _lockedState;
    engine::Handle<feedback::PriceDisplayConfig> _price;
};

// All slots, for the task window and the office. It answers "DeclineTask" and "UnlockSlot" itself, and leaves
// "AcceptTask" and "OnTaskClicked" to its window.
class TaskSlotList final : public ui::ViewModelBehavior {
public:
    static const engine::Table kTable;

private:
    void Init() override
    {
        ViewModelBehavior::Init();
        On<net::ClubChangedMessage>([this](auto&) { RefreshTaskSlots(); });
        RefreshTaskSlots();
    }

    void RefreshTaskSlots()
    {
        const model::Club& club = _changes->Club();
        const Tasks started = _taskManager->GetTasks(TaskState::Started);
        const int limit = _taskManager->TaskLimit();
        std::vector<TaskSlotData> slots;
        for (int i = 0; i < engine::ToInt32(club.Templates->Constant("task_limit_max")); ++i) {
            if (i < std::ssize(started))
                slots.push_back({started[static_cast<size_t>(i)]});
            else
                slots.push_back({{}, i >= limit, i == limit ? NextTaskSlotPrice(club) : std::nullopt});
        }
        _slots->Show<TaskSlotViewModel>(slots, [](auto& row, auto& slot) { row.SetData(slot); });
        ui::SetText(_note,
            core::Loca::Get(std::ssize(started) > limit ? "task_slots_running_beyond" : "task_slots_running",
                {{"current", CountStartedTasks(club)}, {"limit", limit}}));
    }

    void DeclineTask(const TaskRef& task) { AskToDecline(task); }
    void UnlockSlot() { AskToUnlockSlot(); }

    engine::Handle<ui::ListConfig> _slots;
    engine::Handle<engine::Label> _note; // says how many run
    core::EnsuredService<net::IChanges> _changes;
    core::EnsuredService<ITaskManager> _taskManager;
};

const engine::Table TaskSlotViewModel::kTable =
    engine::Describe<TaskSlotViewModel, engine::Component>("TaskSlotViewModel",
        {
            {"Task", &TaskSlotViewModel::_task},
            {"EmptyState", &TaskSlotViewModel::_emptyState},
            {"UnlockableState", &TaskSlotViewModel::_unlockableState},
            {"LockedState", &TaskSlotViewModel::_lockedState},
            {"Price", &TaskSlotViewModel::_price},
        },
        {
            {"AcceptTaskClicked", &TaskSlotViewModel::AcceptTaskClicked},
            {"AcceptedTaskClicked", &TaskSlotViewModel::AcceptedTaskClicked},
            {"DeclineTaskClicked", &TaskSlotViewModel::DeclineTaskClicked},
            {"UnlockSlotClicked", &TaskSlotViewModel::UnlockSlotClicked},
        });

const engine::Table TaskSlotList::kTable = engine::Describe<TaskSlotList, ui::ViewModelBehavior>(
    "TaskSlotList", {{"TaskSlotListConfig", &TaskSlotList::_slots}, {"Note", &TaskSlotList::_note}},
    {{"DeclineTask", &TaskSlotList::DeclineTask}, {"UnlockSlot", &TaskSlotList::UnlockSlot}});

}
}
