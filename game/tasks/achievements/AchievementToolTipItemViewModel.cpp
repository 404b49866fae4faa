#include "tasks/achievements/AchievementToolTipItemViewModel.h"

#include "triggers/ActionDisplay.h"
#include "triggers/ActionViewModel.h"
#include "triggers/ConditionDisplay.h"
#include "ui/Pieces.h"

namespace tasks {

const engine::Table AchievementToolTipItemViewModel::kTable =
    engine::Describe<AchievementToolTipItemViewModel, engine::Component>("AchievementToolTipItemViewModel",
        {
            {"Title", &AchievementToolTipItemViewModel::_title},
            {"ProgressText", &AchievementToolTipItemViewModel::_progressText},
            {"ActionConfig", &AchievementToolTipItemViewModel::_actionConfig},
            {"CheckIcon", &AchievementToolTipItemViewModel::_checkIcon},
            {"TrophyIcon", &AchievementToolTipItemViewModel::_trophyIcon},
        });

void AchievementToolTipItemViewModel::Show(const AchievementLevelData& level)
{
    const AchievementTask::ConditionRef condition = level.Achievement->FirstCondition(level.Level);
    _title->SetText(level.Title());
    _progressText->SetText(condition ? triggers::GetProgressText(*condition) : "");
    _checkIcon->SetActive(level.Level < level.Achievement->FinishedLevels());
    ui::SetIcon(_trophyIcon, level.CupIcon());
    _actionConfig->Show<triggers::ActionViewModel>(triggers::SortedForDisplay(level.Template().Actions),
        [](auto& row, auto& reward) { row.Show(reward); });
}

}
