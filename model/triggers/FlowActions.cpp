#include "model/triggers/FlowActions.h"

#include "engine/base/Table.h"

namespace triggers {

const engine::Table CreateTaskAction::kTable = engine::Describe<CreateTaskAction, VOAction>(
    "CreateTaskAction", {{"task_template_id", &CreateTaskAction::TaskTemplateId}});

void CreateTaskAction::Execute(model::Club&, ActionRun&) const { NotBuiltYet(); }

const engine::Table CreateTaskAndAcceptAction::kTable = engine::Describe<CreateTaskAndAcceptAction, VOAction>(
    "CreateTaskAndAcceptAction", {{"task_template_id", &CreateTaskAndAcceptAction::TaskTemplateId}});

void CreateTaskAndAcceptAction::Execute(model::Club&, ActionRun&) const { NotBuiltYet(); }

const engine::Table ShowStartedTasksAction::kTable =
    engine::Describe<ShowStartedTasksAction, VOAction>("ShowStartedTasksAction");

void ShowStartedTasksAction::Execute(model::Club&, ActionRun&) const { NotBuiltYet(); }

const engine::Table RemoveTriggerAction::kTable = engine::Describe<RemoveTriggerAction, VOAction>(
    "RemoveTriggerAction", {{"trigger_id", &RemoveTriggerAction::TriggerId}});

void RemoveTriggerAction::Execute(model::Club&, ActionRun&) const { NotBuiltYet(); }

const engine::Table PlayDialogueAction::kTable = engine::Describe<PlayDialogueAction, VOAction>(
    "PlayDialogueAction",
    {{"dialogue_id", &PlayDialogueAction::DialogueId}, {"delay_seconds", &PlayDialogueAction::DelaySeconds}});

void PlayDialogueAction::Execute(model::Club&, ActionRun&) const { NotBuiltYet(); }

const engine::Table StartCutsceneAction::kTable =
    engine::Describe<StartCutsceneAction, VOAction>("StartCutsceneAction",
        {
            {"cutscene_name", &StartCutsceneAction::CutsceneName},
            {"cell_x", &StartCutsceneAction::CellX},
            {"cell_y", &StartCutsceneAction::CellY},
            {"cell_z", &StartCutsceneAction::CellZ},
        });

void StartCutsceneAction::Execute(model::Club&, ActionRun&) const { NotBuiltYet(); }

const engine::Table PlaySpecialAnimationAction::kTable =
    engine::Describe<PlaySpecialAnimationAction, VOAction>("PlaySpecialAnimationAction",
        {
            {"agent_id", &PlaySpecialAnimationAction::AgentId},
            {"animation_name", &PlaySpecialAnimationAction::AnimationName},
            {"animation_state", &PlaySpecialAnimationAction::AnimationState},
            {"rotation_target_entity", &PlaySpecialAnimationAction::RotationTargetId},
        });

void PlaySpecialAnimationAction::Execute(model::Club&, ActionRun&) const { NotBuiltYet(); }

const engine::Table TweenCameraToBuildingAction::kTable =
    engine::Describe<TweenCameraToBuildingAction, VOAction>(
        "TweenCameraToBuildingAction", {{"building_id", &TweenCameraToBuildingAction::BuildingId}});

void TweenCameraToBuildingAction::Execute(model::Club&, ActionRun&) const { NotBuiltYet(); }

const engine::Table ShowTipAction::kTable =
    engine::Describe<ShowTipAction, VOAction>("ShowTipAction", {{"tip_id", &ShowTipAction::TipId}});

void ShowTipAction::Execute(model::Club&, ActionRun&) const { NotBuiltYet(); }

const engine::Table ShowMenuButtonsAction::kTable =
    engine::Describe<ShowMenuButtonsAction, VOAction>("ShowMenuButtonsAction");

void ShowMenuButtonsAction::Execute(model::Club&, ActionRun&) const { NotBuiltYet(); }

const engine::Table HideContextMenuAction::kTable =
    engine::Describe<HideContextMenuAction, VOAction>("HideContextMenuAction");

void HideContextMenuAction::Execute(model::Club&, ActionRun&) const { NotBuiltYet(); }

const engine::Table TogglePopupVisibilityAction::kTable =
    engine::Describe<TogglePopupVisibilityAction, VOAction>(
        "TogglePopupVisibilityAction", {{"visible", &TogglePopupVisibilityAction::Visible}});

void TogglePopupVisibilityAction::Execute(model::Club&, ActionRun&) const { NotBuiltYet(); }

const engine::Table ToggleTutorialHandAction::kTable =
    engine::Describe<ToggleTutorialHandAction, VOAction>("ToggleTutorialHandAction",
        {{"hand_id", &ToggleTutorialHandAction::HandId}, {"activate", &ToggleTutorialHandAction::Activate}});

void ToggleTutorialHandAction::Execute(model::Club&, ActionRun&) const { NotBuiltYet(); }

const engine::Table SetTutorialFinishedAction::kTable =
    engine::Describe<SetTutorialFinishedAction, VOAction>("SetTutorialFinishedAction");

void SetTutorialFinishedAction::Execute(model::Club&, ActionRun&) const { NotBuiltYet(); }

const engine::Table ShowSpecificNotificationAction::kTable =
    engine::Describe<ShowSpecificNotificationAction, VOAction>("ShowSpecificNotificationAction",
        {{"notification_to_show", &ShowSpecificNotificationAction::NotificationToShow}});

void ShowSpecificNotificationAction::Execute(model::Club&, ActionRun&) const { NotBuiltYet(); }

}
