#pragma once

#include "model/tasks/TaskRules.h"
#include "tasks/Task.h"

// What the task manager publishes. What the changes tell stands in model/tasks/TaskRules.h.
namespace tasks {

// The base of those about one task.
struct TaskMessage : core::MessageBase {
    TaskRef Task;
};

struct TaskFinishableMessage : TaskMessage { };
struct TaskFollowingChangedMessage : TaskMessage { };

struct TaskProgressChangedMessage : TaskMessage {
    engine::Ref<triggers::Condition> ChangedCondition;
};

struct TaskConditionFulfilledMessage : TaskMessage {
    engine::Ref<triggers::Condition> ChangedCondition;
};

// A task has come, gone, begun or ended.
struct TasksChangedMessage : core::MessageBase { };

// The tasks of the record have begun to count. It comes once in a run.
struct TasksReceivedMessage : core::MessageBase { };

// The server has answered a reroll. After a Fault there are no tasks.
struct TasksReceivedFromBackendMessage : core::MessageBase {
    TaskRecords Tasks;
};

}
