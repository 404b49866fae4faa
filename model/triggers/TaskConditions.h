#pragma once

#include "model/core/MongoId.h"
#include "model/triggers/VOCondition.h"

// The conditions on tasks and achievements.
namespace triggers {

struct TaskFinishedCondition : VOCondition {
    core::MongoId TaskTemplateId;

    int CalcProgress(const model::Club& club) const override;
    static const engine::Table kTable;
};

// A failed challenge leaves the record, so only the game can count it.
struct TaskFailedCondition : VOCondition {
    core::MongoId TaskTemplateId;

    Source ProgressSource() const override { return Source::Events; }
    int CalcProgress(const model::Club& club) const override;
    static const engine::Table kTable;
};

// Its count is the number of the highest finished level, so one less than the finished levels.
struct AchievementLevelCompletedCondition : VOCondition {
    core::MongoId AchievementId;

    int CalcProgress(const model::Club& club) const override;
    static const engine::Table kTable;
};

// It holds while some achievement has come so far on the way to its next cup.
struct AchievementNearCompletionCondition : VOCondition {
    float PercentDone = 0;

    int CalcProgress(const model::Club& club) const override;
    static const engine::Table kTable;
};

}
