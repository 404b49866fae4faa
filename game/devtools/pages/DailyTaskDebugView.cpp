#include "devtools/pages/RunningGame.h"
#include "devtools/view/AbstractDebugMode.h"
#include "model/tasks/VOTaskTemplate.h"
#include "tasks/TaskManager.h"

namespace devtools {
namespace {

// Has the server make an offer of any daily template.
class DailyTaskDebugView final : public AbstractDebugMode {
public:
    DailyTaskDebugView()
        : AbstractDebugMode("DailyTasks", "Debug daily tasks", 11)
    {
    }

private:
    void PrintScrollViewContent() override
    {
        if (_taskIds.empty() && RunningClub()) {
            for (const auto& daily : _taskManager->DailyTasks())
                _taskIds.push_back(daily->Id.Value());
        }
        if (_taskIds.empty())
            overlay::Label("There are no daily tasks yet.");
        overlay::SelectionGrid(_selectedIndex, _taskIds, 1);
        if (WideButton("Create DailyTask", !_taskIds.empty() && RunningClub()))
            _taskManager->CreateDailyTask(_taskIds[static_cast<size_t>(_selectedIndex)]);
    }

    int _selectedIndex = 0;
    std::vector<std::string> _taskIds;
    core::EnsuredService<tasks::ITaskManager> _taskManager;
};

const RegisteredPage<DailyTaskDebugView> kPage(PagePlace::DailyTasks);

}
}
