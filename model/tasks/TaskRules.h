#pragma once

#include "model/core/Message.h"
#include "model/tasks/VOTaskTemplate.h"

namespace model {
struct Club;
}

namespace tasks {

// The base of what the changes tell of one task. The task may have left the record already.
struct TaskRecordMessage : core::MessageBase {
    engine::Ref<VOTask> Task;
};

struct TaskCreatedMessage : TaskRecordMessage { }; // An action has made it from a template.
struct TaskAcceptedMessage : TaskRecordMessage { };
struct TaskDeclinedMessage : TaskRecordMessage { };
struct TaskRedeemedMessage : TaskRecordMessage { };
struct TaskFailedMessage : TaskRecordMessage { };
struct ChallengeExtendedMessage : TaskRecordMessage { };

// A task that an action starts has something to say.
struct TaskDialogueMessage : core::MessageBase {
    core::MongoId DialogueId;
};

// How the server has changed the club's offers by itself: at a new day, for a reroll or for a developer.
struct NewOffers {
    TaskRecords Tasks;
    std::vector<core::MongoId> Dropped; // the offers that these have pushed out
    std::vector<core::MongoId> Kept; // the tasks that stand before them in the record

    static const engine::Table kTable;
};

// These two return an empty Ref when the record has no such task.
engine::Ref<VOTask> FindTask(const model::Club& club, const core::MongoId& id);
engine::Ref<VOTask> FindTaskByTemplate(const model::Club& club, const core::MongoId& templateId);
int CountStartedTasks(const model::Club& club);
bool HasFreeTaskSlot(const model::Club& club);

// Returns whether the record fulfils all of them now. One that lacks its start count is never fulfilled.
bool AllHold(const model::Club& club, const Conditions& conditions);

// Returns an offer with its own copies of the template's conditions and actions, and without any id.
engine::Ref<VOTask> MakeTask(const VOTaskTemplate& from, const core::EpochTime& now);
// Adds an offer to the record. Throws for an unknown template, and for an id that is missing or in use.
engine::Ref<VOTask> AddNewTask(model::Club& club, const core::MongoId& templateId, const core::MongoId& id);
// Starts an offer, whether a slot is free or not.
void StartTask(model::Club& club, const engine::Ref<VOTask>& task, triggers::ActionParams& params);
// Gives the task its last state and notes that in the diary. Only a redeemed one from a template stays in the
// record, where it shows that this step is done.
void EndTask(model::Club& club, const engine::Ref<VOTask>& task, TaskState state);

// Marks the started tasks whose conditions hold. It runs after every change, in the game and in the server.
void MarkFinishableTasks(model::Club& club);

// Adds offers in the server. The oldest ones go, as far as there would be more than "max_active_tasks".
void AddOffers(model::Club& club, const TaskRecords& offers);
// Returns what AddOffers has done since the record had these tasks.
NewOffers OffersSince(const model::Club& club, const TaskRecords& before);
// Does the same in the game. The offers go before the tasks that it has made since it asked, as in the
// server.
void AdoptOffers(model::Club& club, const NewOffers& offers);

}
