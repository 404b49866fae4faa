#include "model/triggers/TaskActions.h"

#include "engine/base/Table.h"
#include "model/Club.h"
#include "model/tasks/TaskRules.h"
#include "model/triggers/FlowActions.h"

namespace triggers {
namespace {

engine::Ref<tasks::VOTask> Create(model::Club& club, const core::MongoId& templateId, ActionRun& run)
{
    const auto task = tasks::AddNewTask(club, templateId, run.Params.Get<core::MongoId>("instance_id"));
    run.Params.Add("instance_id", task->Id);
    return task;
}

}

const engine::Table CreateTaskAction::kTable = engine::Describe<CreateTaskAction, VOAction>(
    "CreateTaskAction", {{"task_template_id", &CreateTaskAction::TaskTemplateId}});

void CreateTaskAction::Execute(model::Club& club, ActionRun& run) const { Create(club, TaskTemplateId, run); }

const engine::Table CreateTaskAndAcceptAction::kTable =
    engine::Describe<CreateTaskAndAcceptAction, CreateTaskAction>("CreateTaskAndAcceptAction");

void CreateTaskAndAcceptAction::Execute(model::Club& club, ActionRun& run) const
{
    const engine::Ref<tasks::VOTask> task = Create(club, TaskTemplateId, run);
    if (task->AcceptInfo.DialogueId)
        club.Tell(tasks::TaskDialogueMessage{&club, task->AcceptInfo.DialogueId});
    auto acceptParams = run.Params.Get<ActionParams>("action_params");
    tasks::StartTask(club, task, acceptParams);
    run.Params.Add("action_params", acceptParams);
}

const engine::Table ShowStartedTasksAction::kTable =
    engine::Describe<ShowStartedTasksAction, VOAction>("ShowStartedTasksAction");

void ShowStartedTasksAction::Execute(model::Club& club, ActionRun&) const
{
    club.Tell(ActionExecutedMessage{&club, *this});
}

}
