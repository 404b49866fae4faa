#include "core/Localization.h"
#include "tasks/views/TaskViewModel.h"
#include "triggers/ActionDisplay.h"
#include "ui/Pieces.h"
#include "ui/lists/ListProvider.h"

namespace tasks {
namespace {

// A challenge, with one bar for all its conditions and with its featured rewards.
class ChallengeViewModel final : public TaskViewModel {
public:
    static const engine::Table kTable;

private:
    void Refresh() override
    {
        TaskViewModel::Refresh();
        ShowProgress();
        triggers::VisualizableActions featured =
            triggers::SortedForDisplay(_task->Record().RedeemInfo.Actions);
        std::erase_if(
            featured, [](auto& reward) { return reward->Featured != triggers::FeaturedType::Featured; });
        _featuredActionsConfig->Show<triggers::ActionViewModel>(
            featured, [](auto& row, auto& reward) { row.Show(reward); });
    }

    void ShowProgress()
    {
        const VOTask& record = _task->Record();
        int current = 0, target = 0;
        for (const Task::ConditionRef& condition : _task->Conditions()) {
            current += condition->ShownProgress();
            target += condition->Target();
        }
        const core::MongoId& id = record.TaskTemplateId ? record.TaskTemplateId : record.DailyTaskTemplateId;
        _progressBar->GetObject().SetActive(!record.Finishable);
        _progressRightLabel->GetObject().SetActive(!record.Finishable);
        ui::SetAmount(_progressBar, current, target);
        _progressRightLabel->SetText(core::Loca::Get(
            "challenge_" + id.Value() + "_progress_text", {{"current", current}, {"target", target}}));
    }

    std::string CountdownText() const override
    {
        const std::string left = TimeLeft();
        return left.empty() && _task->Record().ChallengeExpirationTime
            ? core::Loca::Get("challenge_time_done")
            : left;
    }

    engine::Handle<ui::ProgressBar> _progressBar;
    engine::Handle<engine::Label> _progressRightLabel;
    engine::Handle<ui::ListConfig> _featuredActionsConfig;
};

const engine::Table ChallengeViewModel::kTable =
    engine::Describe<ChallengeViewModel, TaskViewModel>("ChallengeViewModel",
        {
            {"ProgressBar", &ChallengeViewModel::_progressBar},
            {"ProgressRightLabel", &ChallengeViewModel::_progressRightLabel},
            {"FeaturedActionsConfig", &ChallengeViewModel::_featuredActionsConfig},
        });

}
}
