#include "model/triggers/FlowActions.h"

#include "engine/base/Table.h"
#include "model/Club.h"
#include "model/triggers/TriggerRules.h"

namespace triggers {

const engine::Table ShownAction::kTable = engine::Describe<ShownAction, VOAction>("ShownAction");

void ShownAction::Execute(model::Club& club, ActionRun&) const
{
    club.Tell(ActionExecutedMessage{&club, *this});
}

const engine::Table IdleAction::kTable = engine::Describe<IdleAction, VOAction>("IdleAction");

const engine::Table RemoveTriggerAction::kTable = engine::Describe<RemoveTriggerAction, VOAction>(
    "RemoveTriggerAction", {{"trigger_id", &RemoveTriggerAction::TriggerId}});

void RemoveTriggerAction::Execute(model::Club& club, ActionRun&) const
{
    RemoveTrigger(club, core::MongoId(TriggerId));
}

const engine::Table PlayDialogueAction::kTable = engine::Describe<PlayDialogueAction, ShownAction>(
    "PlayDialogueAction",
    {{"dialogue_id", &PlayDialogueAction::DialogueId}, {"delay_seconds", &PlayDialogueAction::DelaySeconds}});

const engine::Table StartCutsceneAction::kTable =
    engine::Describe<StartCutsceneAction, ShownAction>("StartCutsceneAction",
        {
            {"cutscene_name", &StartCutsceneAction::CutsceneName},
            {"cell_x", &StartCutsceneAction::CellX},
            {"cell_y", &StartCutsceneAction::CellY},
            {"cell_z", &StartCutsceneAction::CellZ},
        });

const engine::Table PlaySpecialAnimationAction::kTable =
    engine::Describe<PlaySpecialAnimationAction, IdleAction>("PlaySpecialAnimationAction",
        {
            {"agent_id", &PlaySpecialAnimationAction::AgentId},
            {"animation_name", &PlaySpecialAnimationAction::AnimationName},
            {"animation_state", &PlaySpecialAnimationAction::AnimationState},
            {"rotation_target_entity", &PlaySpecialAnimationAction::RotationTargetId},
        });

const engine::Table TweenCameraToBuildingAction::kTable =
    engine::Describe<TweenCameraToBuildingAction, IdleAction>(
        "TweenCameraToBuildingAction", {{"building_id", &TweenCameraToBuildingAction::BuildingId}});

const engine::Table ShowTipAction::kTable =
    engine::Describe<ShowTipAction, ShownAction>("ShowTipAction", {{"tip_id", &ShowTipAction::TipId}});

const engine::Table ShowMenuButtonsAction::kTable =
    engine::Describe<ShowMenuButtonsAction, ShownAction>("ShowMenuButtonsAction");

const engine::Table HideContextMenuAction::kTable =
    engine::Describe<HideContextMenuAction, ShownAction>("HideContextMenuAction");

const engine::Table TogglePopupVisibilityAction::kTable =
    engine::Describe<TogglePopupVisibilityAction, IdleAction>(
        "TogglePopupVisibilityAction", {{"visible", &TogglePopupVisibilityAction::Visible}});

const engine::Table ToggleTutorialHandAction::kTable =
    engine::Describe<ToggleTutorialHandAction, ShownAction>("ToggleTutorialHandAction",
        {{"hand_id", &ToggleTutorialHandAction::HandId}, {"activate", &ToggleTutorialHandAction::Activate}});

const engine::Table SetTutorialFinishedAction::kTable =
    engine::Describe<SetTutorialFinishedAction, VOAction>("SetTutorialFinishedAction");

void SetTutorialFinishedAction::Execute(model::Club& club, ActionRun&) const
{
    club.User->TutorialFinished = true;
    club.Tell(ActionExecutedMessage{&club, *this});
}

const engine::Table ShowSpecificNotificationAction::kTable =
    engine::Describe<ShowSpecificNotificationAction, VOAction>("ShowSpecificNotificationAction",
        {{"notification_to_show", &ShowSpecificNotificationAction::NotificationToShow}});

void ShowSpecificNotificationAction::Execute(model::Club& club, ActionRun&) const
{
    club.Tell(ActionExecutedMessage{&club, *this});
}

}
