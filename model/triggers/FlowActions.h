#pragma once

#include "model/core/Message.h"
#include "model/triggers/VOAction.h"

#include <string>

// The actions that steer the game and give nothing.
namespace triggers {

NAMED_ENUM(DefinedNotification, FacebookLike, ShopRate)

// Told by the actions whose effect is on the screens.
struct ActionExecutedMessage : core::MessageBase {
    const VOAction& Action;
};

// The base of those that change nothing in the club: they only tell, and the trigger manager acts.
struct ShownAction : VOAction {
    void Execute(model::Club& club, ActionRun& run) const override;
    static const engine::Table kTable;

protected:
    ShownAction() = default;
};

// The base of those that find nothing in this game to act on.
struct IdleAction : VOAction {
    void Execute(model::Club&, ActionRun&) const override { }
    static const engine::Table kTable;

protected:
    IdleAction() = default;
};

struct RemoveTriggerAction : VOAction {
    std::string TriggerId;

    void Execute(model::Club& club, ActionRun& run) const override;
    static const engine::Table kTable;
};

struct PlayDialogueAction : ShownAction {
    std::string DialogueId;
    float DelaySeconds = 0;

    static const engine::Table kTable;
};

struct StartCutsceneAction : ShownAction {
    std::string CutsceneName;
    int CellX = 0;
    int CellY = 0;
    int CellZ = 0;

    static const engine::Table kTable;
};

struct PlaySpecialAnimationAction : IdleAction {
    std::string AgentId;
    std::string AnimationName;
    std::string AnimationState;
    std::string RotationTargetId;

    static const engine::Table kTable;
};

struct TweenCameraToBuildingAction : IdleAction {
    std::string BuildingId;

    static const engine::Table kTable;
};

struct ShowTipAction : ShownAction {
    std::string TipId;

    static const engine::Table kTable;
};

struct ShowMenuButtonsAction : ShownAction {
    static const engine::Table kTable;
};

struct HideContextMenuAction : ShownAction {
    static const engine::Table kTable;
};

struct TogglePopupVisibilityAction : IdleAction {
    bool Visible = false;

    static const engine::Table kTable;
};

struct ToggleTutorialHandAction : ShownAction {
    std::string HandId;
    bool Activate = false;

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
