#include "triggers/ConditionViewModel.h"

#include "engine/scene/Object.h"
#include "triggers/ConditionDisplay.h"
#include "ui/Pieces.h"

namespace triggers {

const engine::Table ConditionViewModel::kTable =
    engine::Describe<ConditionViewModel, ui::ViewModelBehavior>("ConditionViewModel",
        {
            {"ConditionText", &ConditionViewModel::_conditionText},
            {"Count", &ConditionViewModel::_count},
            {"ButtonBackground", &ConditionViewModel::_buttonBackground},
            {"ButtonBackgroundTimeChallenge", &ConditionViewModel::_buttonBackgroundTimeChallenge},
            {"CheckMark", &ConditionViewModel::_checkMark},
            {"ProgressButton", &ConditionViewModel::_progressButton},
            {"Clock", &ConditionViewModel::_clock},
        });

void ConditionViewModel::SetData(engine::Ref<triggers::Condition> condition, Look look)
{
    _condition = std::move(condition);
    _look = look;
    _following.End();
    if (_condition)
        _following = _condition->OnProgressChanged.Subscribe([this] { UpdateProgress(); });
    Refresh();
}

void ConditionViewModel::Refresh()
{
    GetObject().SetActive(static_cast<bool>(_condition));
    if (!_condition)
        return;
    ui::SetText(_conditionText, DisplayOf(_condition->Template()).TaskText);
    ui::SetShown(_checkMark, _condition->Fulfilled());
    ui::SetShown(_clock, _look.ShowClock);
    ui::SetShown(_buttonBackground, !_look.ShowClock);
    ui::SetShown(_buttonBackgroundTimeChallenge, _look.ShowClock);
    UpdateProgress();
}

std::string ConditionViewModel::ToolTipText() const
{
    if (!_condition)
        return "";
    const ConditionDisplay display = DisplayOf(_condition->Template());
    const bool hasHint = !display.Tooltip.empty() && display.Tooltip != display.TaskText;
    return GetProgressText(*_condition) + (hasHint ? "\n" + display.Tooltip : "");
}

void ConditionViewModel::UpdateProgress()
{
    const int target = _condition->Target();
    const int current = _look.DisplayAsFinished ? target : _condition->ShownProgress();
    ui::SetText(_count, GetProgressNumberText(current, target));
    if (_progressButton)
        _progressButton->UpdateProgress(static_cast<float>(current), static_cast<float>(target));
}

}
