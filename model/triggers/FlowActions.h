#pragma once

#include "model/triggers/VOAction.h"

#include <string>

// The actions that steer the game and give nothing.
namespace triggers {

NAMED_ENUM(DefinedNotification, FacebookLike, ShopRate)

struct CreateTaskAction : VOAction {
    std::string TaskTemplateId;

    void Execute(model::Club& club, ActionRun& run) const override;
    static const engine::Table kTable;
};

struct CreateTaskAndAcceptAction : VOAction {
    std::string TaskTemplateId;

    void Execute(model::Club& club, ActionRun& run) const override;
    static const engine::Table kTable;
};

struct ShowStartedTasksAction : VOAction {
    void Execute(model::Club& club, ActionRun& run) const override;
    static const engine::Table kTable;
};

struct RemoveTriggerAction : VOAction {
    std::string TriggerId;

    void Execute(model::Club& club, ActionRun& run) const override;
    static const engine::Table kTable;
};

struct PlayDialogueAction : VOAction {
    std::string DialogueId;
    float DelaySeconds = 0;

    void Execute(model::Club& club, ActionRun& run) const override;
    static const engine::Table kTable;
};

struct StartCutsceneAction : VOAction {
    std::string CutsceneName;
    int CellX = 0;
    int CellY = 0;
    int CellZ = 0;

    void Execute(model::Club& club, ActionRun& run) const override;
    static const engine::Table kTable;
};

struct PlaySpecialAnimationAction : VOAction {
    std::string AgentId;
    std::string AnimationName;
    std::string AnimationState;
    std::string RotationTargetId;

    void Execute(model::Club& club, ActionRun& run) const override;
    static const engine::Table kTable;
};

struct TweenCameraToBuildingAction : VOAction {
    std::string BuildingId;

    void Execute(model::Club& club, ActionRun& run) const override;
    static const engine::Table kTable;
};

struct ShowTipAction : VOAction {
    std::string TipId;

    void Execute(model::Club& club, ActionRun& run) const override;
    static const engine::Table kTable;
};

struct ShowMenuButtonsAction : VOAction {
    void Execute(model::Club& club, ActionRun& run) const override;
    static const engine::Table kTable;
};

struct HideContextMenuAction : VOAction {
    void Execute(model::Club& club, ActionRun& run) const override;
    static const engine::Table kTable;
};

struct TogglePopupVisibilityAction : VOAction {
    bool Visible = false;

    void Execute(model::Club& club, ActionRun& run) const override;
    static const engine::Table kTable;
};

struct ToggleTutorialHandAction : VOAction {
    std::string HandId;
    bool Activate = false;

    void Execute(model::Club& club, ActionRun& run) const override;
    static const engine::Table kTable;
};

struct SetTutorialFinishedAction : VOAction {
    void Execute(model::Club& club, ActionRun& run) const override;
    static const engine::Table kTable;
};

struct ShowSpecificNotificationAction : VOAction {
    DefinedNotification NotificationToShow{};

    void Execute(model::Club& club, ActionRun& run) const override;
    static const engine::Table kTable;
};

}
