#pragma once

#include "model/core/MongoId.h"
#include "model/triggers/VOAction.h"

// The actions that give the club tasks.
namespace triggers {

// Adds an offer.
struct CreateTaskAction : VOAction {
    core::MongoId TaskTemplateId;

    void Execute(model::Club& club, ActionRun& run) const override;
    static const engine::Table kTable;
};

// Adds a task and starts it, even when all slots are taken.
struct CreateTaskAndAcceptAction : CreateTaskAction {
    void Execute(model::Club& club, ActionRun& run) const override;
    static const engine::Table kTable;
};

// Shows the player the started tasks that he has not seen yet.
struct ShowStartedTasksAction : VOAction {
    void Execute(model::Club& club, ActionRun& run) const override;
    static const engine::Table kTable;
};

}
