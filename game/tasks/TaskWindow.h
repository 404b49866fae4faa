#pragma once

#include "tasks/Task.h"
#include "ui/BaseWindow.h"

namespace tasks {

struct TaskWindowAction : ui::BaseWindowAction {
    TaskRef SelectedTask; // Without one, the window shows the first offer.
};

void OpenTaskWindow(core::IMessageBus& bus, const TaskRef& selected = {});

}
