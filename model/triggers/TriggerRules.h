#pragma once

#include "model/core/Message.h"
#include "model/core/MongoId.h"
#include "model/triggers/VOAction.h"
#include "model/triggers/VOCondition.h"

#include <string>
#include <vector>

namespace triggers {

// A rule that runs its actions when all its conditions are fulfilled.
struct VOTrigger {
    core::MongoId Id;
    triggers::Actions Actions;
    std::vector<engine::Ref<VOCondition>> Conditions; // Without any it never fires.
    bool Repeating = false; // It stays after it has fired.
    bool Blocked = false; // It never fires.

    std::string ToString() const; // Returns it as JSON.

    static const engine::Table kTable;
};

struct TriggerExecutedMessage : core::MessageBase {
    engine::Ref<VOTrigger> Trigger;
};

// A trigger will never fire again.
struct TriggerRemovedMessage : core::MessageBase {
    core::MongoId TriggerId;
};

// Returns an empty Ref for an unknown id.
engine::Ref<VOTrigger> FindTrigger(const model::Club& club, const core::MongoId& id);
// Returns whether the trigger exists and has been neither used up nor removed.
bool IsWaiting(const model::Club& club, const core::MongoId& id);
// Returns whether the record allows that the trigger fires now. The game alone knows the rest.
bool MayFire(const model::Club& club, const VOTrigger& trigger);
void RemoveTrigger(model::Club& club, const core::MongoId& id); // One that is not waiting stays as it is.

struct SetTriggerExecutedCommand {
    core::MongoId TriggerId;
    triggers::ActionParams ActionParams;
    std::vector<net::TransferData> ConditionParams; // One for each condition; no kind puts anything into it.

    void Apply(model::Club& club);
    static const engine::Table kTable;
};

// Runs any action for nothing.
struct ExecuteActionCommand {
    static constexpr bool kForDevelopers = true;

    engine::Ref<VOAction> Action;
    triggers::ActionParams ClientParams;

    void Apply(model::Club& club) { RunActions(club, {Action}, ClientParams); }
    static const engine::Table kTable;
};

struct RemoveTriggerCommand {
    static constexpr bool kForDevelopers = true;

    core::MongoId TriggerId;

    void Apply(model::Club& club);
    static const engine::Table kTable;
};

}
