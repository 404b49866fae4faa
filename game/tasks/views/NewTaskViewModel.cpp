#include "tasks/views/NewTaskViewModel.h"

#include "ui/Pieces.h"

namespace tasks {

const engine::Table NewTaskViewModel::kTable =
    engine::Describe<NewTaskViewModel, engine::Component>("NewTaskViewModel",
        {
            {"ProviderIcon", &NewTaskViewModel::_providerIcon},
            {"Condition", &NewTaskViewModel::_condition},
            {"Action", &NewTaskViewModel::_action},
        });

void NewTaskViewModel::SetTask(const TaskRef& task)
{
    _task = task;
    GetObject().SetActive(static_cast<bool>(task));
    if (!task)
        return;
    ui::SetIcon(_providerIcon, task->ProviderIcon());
    if (_condition)
        _condition->SetData(task->FirstCondition(), {.DisplayAsFinished = task->Record().Finishable});
    _action->Show(task->FirstReward());
}

}
