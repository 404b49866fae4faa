#pragma once

#include "model/tasks/VOTask.h"
#include "model/triggers/Generatable.h"

namespace tasks {

struct VOTaskTemplate {
    core::MongoId Id;
    tasks::Conditions Conditions;
    VOAcceptTaskInfo AcceptInfo;
    VORedeemTaskInfo RedeemInfo;
    int TimeSpanMinutes = 0; // of a challenge, from its creation. With 0 or less it never expires.
    tasks::TaskType TaskType{};
    TaskProvider Provider{};

    static const engine::Table kTable;
};

struct GetTaskDataResponse {
    std::vector<engine::Ref<VOTaskTemplate>> Templates; // Actions make tasks of these.
    std::vector<engine::Ref<VOTaskTemplate>> Daily; // The server makes the sponsors' offers of these.

    static const engine::Table kTable;
};

struct VOAcceptGeneratedTaskInfo {
    core::MongoId DialogueId;

    static const engine::Table kTable;
};

struct VORedeemGeneratedTaskInfo {
    std::vector<engine::Ref<triggers::VOGeneratableAction>> Actions;
    core::MongoId DialogueId;

    static const engine::Table kTable;
};

// The form for a server that puts tasks together from parts. Ours uses the daily templates instead.
struct VOGeneratableTaskTemplate {
    core::MongoId Id;
    TaskProvider Provider{};
    int Priority = 0;
    tasks::Conditions PickConditions;
    VOAcceptGeneratedTaskInfo AcceptInfo;
    VORedeemGeneratedTaskInfo RedeemInfo;
    std::vector<engine::Ref<triggers::VOGeneratableCondition>> GeneratableConditions;

    static const engine::Table kTable;
};

}
