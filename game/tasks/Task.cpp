#include "tasks/Task.h"

#include "core/Localization.h"
#include "engine/base/Text.h"
#include "triggers/ActionDisplay.h"
#include "ui/over_world/WorldGUIUtils.h"

#include <utility>

namespace tasks {
namespace {

std::string StemOf(TaskProvider provider) { return engine::ToLower(engine::NameOf(provider)); }

}

Task::Task(engine::Ref<const VOTask> record)
    : _record(std::move(record))
{
    for (const engine::Ref<triggers::VOCondition>& condition : _record->Conditions)
        _conditions.push_back(engine::MakeRef<triggers::Condition>(condition));
}

Task::ConditionRef Task::FirstCondition() const
{
    return _conditions.empty() ? nullptr : _conditions.front();
}

engine::Ref<triggers::IVisualizableAction> Task::FirstReward() const
{
    const triggers::VisualizableActions rewards = triggers::Visualizable(_record->RedeemInfo.Actions);
    return rewards.empty() ? nullptr : rewards.front();
}

bool Task::Activate()
{
    if (_isCounting == _record->IsStarted())
        return false;
    if (_isCounting) {
        Deactivate();
        return true;
    }
    _isCounting = true;
    for (const ConditionRef& condition : _conditions) {
        condition->Register();
        _tokens.push_back(
            condition->OnProgressChanged.Subscribe([this, &condition] { OnProgressed(condition); }));
        _tokens.push_back(
            condition->OnFullfilled.Subscribe([this, &condition] { OnConditionFulfilled(condition); }));
    }
    return true;
}

void Task::Deactivate()
{
    _isCounting = false;
    _tokens.clear();
    for (const ConditionRef& condition : _conditions)
        condition->DeRegister();
}

void Task::AnnounceIfFinishable()
{
    if (MayFulfill() && !std::exchange(_isAnnounced, true))
        OnFinishable();
}

std::string Task::ProviderName() const
{
    return core::Loca::Get("task_provider_" + StemOf(_record->Provider) + "_name");
}

std::string Task::ProviderIcon(const std::string& ending) const
{
    const std::string usual = "char_" + StemOf(_record->Provider);
    return ui::IconUtils::GetIcon(usual + ending) ? usual + ending : usual;
}

std::string Task::Text(const char* ending) const
{
    return core::Loca::Get(_record->TaskTemplateId
            ? "task_" + _record->TaskTemplateId.Value() + ending
            : "daily_task_" + _record->DailyTaskTemplateId.Value() + ending);
}

}
