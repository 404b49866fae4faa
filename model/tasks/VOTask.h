#pragma once

#include "model/core/EpochTime.h"
#include "model/core/MongoId.h"
#include "model/tasks/TaskProvider.h"
#include "model/triggers/VOAction.h"
#include "model/triggers/VOCondition.h"

#include <vector>

namespace tasks {

// An Active task is an offer, whose conditions do not count yet.
NAMED_ENUM(TaskState, Active, Declined, Started, Failed, Redeemed)
// A Generated task was made by the server, and leaves the record when it is redeemed.
NAMED_ENUM(TaskFlag, Generated, Dailymap)
// A Challenge fails when its time runs out.
NAMED_ENUM(TaskType, Task, Challenge, VelLevel)

using Conditions = std::vector<engine::Ref<triggers::VOCondition>>;

// What happens when a task is accepted.
struct VOAcceptTaskInfo {
    triggers::Actions Actions;
    core::MongoId DialogueId; // It plays only when an action starts the task.

    static const engine::Table kTable;
};

// What a task brings.
struct VORedeemTaskInfo {
    triggers::Actions Actions;
    core::MongoId DialogueId; // It plays before the reward is offered.

    static const engine::Table kTable;
};

// One task in the club's record. It owns copies of its template's conditions and rewards.
struct VOTask {
    core::MongoId Id;
    core::MongoId TaskTemplateId; // A task has one of these two.
    core::MongoId DailyTaskTemplateId;
    TaskProvider Provider{};
    TaskState State{};
    std::vector<TaskFlag> Flags;
    VOAcceptTaskInfo AcceptInfo;
    VORedeemTaskInfo RedeemInfo;
    tasks::TaskType TaskType{};
    core::EpochTime ChallengeExpirationTime; // A challenge without one never expires.
    bool Read = false; // The player has seen it.
    bool Finishable = false; // Its conditions have held once, and for a challenge in time.
    tasks::Conditions Conditions; // Their start counts are taken when it is accepted.

    bool IsOffer() const { return State == TaskState::Active; }
    bool IsStarted() const { return State == TaskState::Started; }
    bool IsChallenge() const { return TaskType == tasks::TaskType::Challenge; }
    bool IsGenerated() const;
    // Returns whether it is a started challenge that has an expiry and is not finished.
    bool RunsAgainstTheClock() const;
    bool HasExpired(const core::EpochTime& now) const;

    static const engine::Table kTable;
};

using TaskRecords = std::vector<engine::Ref<VOTask>>;

// What an entry of the type "task" in the diary holds.
struct TaskEntryData {
    static constexpr const char* kType = "task";

    core::MongoId Id;
    TaskState State{};
    core::MongoId TemplateId; // It gives the name, because the task itself may be gone.

    static const engine::Table kTable;
};

}
