#pragma once

#include "tasks/Task.h"
#include "triggers/ActionViewModel.h"
#include "triggers/ConditionViewModel.h"

namespace tasks {

// A task in short: its sponsor, its first condition and its first reward. Only the reward must have a part.
class NewTaskViewModel : public engine::Component {
public:
    const TaskRef& Task() const { return _task; }
    void SetTask(const TaskRef& task); // Without one, the row is hidden.
    triggers::ActionViewModel& Action() const { return *_action; }

    static const engine::Table kTable;

private:
    engine::Handle<engine::Image> _providerIcon;
    engine::Handle<triggers::ConditionViewModel> _condition;
    engine::Handle<triggers::ActionViewModel> _action;
    TaskRef _task;
};

}
