#include "tasks/views/TaskViewModel.h"

#include "core/DateUtils.h"
#include "feedback/sound/Sounds.h"
#include "tasks/TaskManager.h"
#include "ui/Pieces.h"

#include <algorithm>
#include <utility>

namespace tasks {
namespace {

const char* EndingOf(CharVariation variation)
{
    return variation == CharVariation::Big ? "" : variation == CharVariation::Happy ? "happy" : "_medium";
}

}

const engine::Table TaskViewModel::kTable =
    engine::Describe<TaskViewModel, ui::ViewModelBehavior>("TaskViewModel",
        {
            {"TaskTitle", &TaskViewModel::_taskTitle},
            {"TaskDescription", &TaskViewModel::_taskDescription},
            {"TaskRedeemText", &TaskViewModel::_taskRedeemText},
            {"ProviderIcon", &TaskViewModel::_providerIcon},
            {"ProviderName", &TaskViewModel::_providerName},
            {"ProviderVariation", &TaskViewModel::_providerVariation},
            {"ProgressButton", &TaskViewModel::_progressButton},
            {"FulfilledIcon", &TaskViewModel::_fulfilledIcon},
            {"HiddenForOffer", &TaskViewModel::_hiddenForOffer},
            {"FollowToggle", &TaskViewModel::_followToggle},
            {"Condition", &TaskViewModel::_condition},
            {"Action", &TaskViewModel::_action},
            {"CountdownArea", &TaskViewModel::_countdownArea},
            {"CountdownLabel", &TaskViewModel::_countdownLabel},
            {"Ticks", &TaskViewModel::_ticks},
        },
        {
            {"OnClick", &TaskViewModel::OnClick},
            {"OnBuyTimeClicked", &TaskViewModel::OnBuyTimeClicked},
            {"OnToggleFollow", &TaskViewModel::OnToggleFollow},
        });

void TaskViewModel::SetTask(const TaskRef& task)
{
    _task = task;
    GetObject().SetActive(static_cast<bool>(_task));
    if (_task)
        Refresh();
}

template <class M>
void TaskViewModel::RefreshOn()
{
    On<M>([this](const M& message) {
        if (message.Task == _task)
            Refresh();
    });
}

void TaskViewModel::Init()
{
    ViewModelBehavior::Init();
    RefreshOn<TaskProgressChangedMessage>();
    RefreshOn<TaskConditionFulfilledMessage>();
    RefreshOn<TaskFinishableMessage>();
    On<ChallengeExtendedMessage>([this](auto&) { RefreshCountdown(); });
    StartTimer(1);
}

void TaskViewModel::DeInit()
{
    SetTicking(false);
    ViewModelBehavior::DeInit();
}

void TaskViewModel::OnTimerTick() { RefreshCountdown(); }

void TaskViewModel::Refresh()
{
    const VOTask& record = _task->Record();
    ui::SetText(_taskTitle, _task->Name());
    ui::SetText(_taskDescription, _task->Description());
    ui::SetText(_taskRedeemText, _task->RedeemText());
    ui::SetText(_providerName, _task->ProviderName());
    ui::SetIcon(_providerIcon, _task->ProviderIcon(EndingOf(_providerVariation)));
    ui::SetShown(_fulfilledIcon, record.State == TaskState::Redeemed);
    for (const engine::Handle<engine::Object>& part : _hiddenForOffer)
        part->SetActive(!record.IsOffer());
    if (_progressButton) {
        const auto all = std::ssize(_task->Conditions());
        const auto done = record.Finishable
            ? all
            : std::ranges::count_if(_task->Conditions(), &triggers::Condition::Fulfilled);
        _progressButton->GetObject().SetActive(!record.IsOffer());
        _progressButton->UpdateProgress(static_cast<float>(done), static_cast<float>(all));
    }
    if (_followToggle)
        _followToggle->SetOnSilently(_task->Follow);
    if (_condition)
        _condition->SetData(_task->FirstCondition(), {.DisplayAsFinished = record.Finishable});
    if (_action)
        _action->Show(_task->FirstReward());
    RefreshCountdown();
}

std::string TaskViewModel::TimeLeft() const
{
    const VOTask& record = _task->Record();
    const int64_t seconds =
        record.RunsAgainstTheClock() ? record.ChallengeExpirationTime.GetRemainingSeconds() : 0;
    return seconds > 0 ? core::DateUtils::timeSpanString(static_cast<double>(seconds)) : "";
}

void TaskViewModel::RefreshCountdown()
{
    if (!_task)
        return;
    const std::string text = CountdownText();
    ui::SetShown(_countdownArea, !text.empty());
    ui::SetText(_countdownLabel, text);
    SetTicking(_ticks && IsActiveAndEnabled() && !TimeLeft().empty());
}

void TaskViewModel::SetTicking(bool isTicking)
{
    if (std::exchange(_isTicking, isTicking) == isTicking || !_sounds.Ensured())
        return;
    if (isTicking)
        _sounds->PlaySound(feedback::Sounds::CLOCK_TICKING, {.Loop = true});
    else
        _sounds->StopSound(feedback::Sounds::CLOCK_TICKING);
}

void TaskViewModel::OnClick() { GetObject().SendUpwards("OnTaskClicked", _task); }

void TaskViewModel::OnBuyTimeClicked() { GetObject().SendUpwards("OnTaskBuyTime", _task); }

void TaskViewModel::OnToggleFollow(bool follow)
{
    if (_task && _task->Follow != follow)
        core::EnsuredService<ITaskManager>()->ToggleFollowTask(*_task, follow);
}

}
