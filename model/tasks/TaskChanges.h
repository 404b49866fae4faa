#pragma once

#include "model/economy/BalanceRules.h"
#include "model/tasks/TaskRules.h"

#include <optional>

namespace tasks {

// Starts an offer in a free slot.
struct AcceptTaskCommand {
    core::MongoId TaskId;
    triggers::ActionParams ActionParams;

    void Apply(model::Club& club);
    static const engine::Table kTable;
};

// Gives up an offer or a started task.
struct DeclineTaskCommand {
    core::MongoId TaskId;

    void Apply(model::Club& club);
    static const engine::Table kTable;
};

// Collects the rewards of a finishable task.
struct RedeemTaskCommand {
    core::MongoId TaskId;
    triggers::ActionParams ActionParams;
    std::vector<net::TransferData> ConditionParams; // One for each condition; no kind puts anything into it.

    void Apply(model::Club& club);
    static const engine::Table kTable;
};

// Ends a challenge whose time has run out.
struct TaskFailedCommand {
    core::MongoId TaskId;

    void Apply(model::Club& club);
    static const engine::Table kTable;
};

// An unknown task is no fault here: the server may have pushed the offer out a moment ago.
struct SetTaskReadCommand {
    core::MongoId TaskId;

    void Apply(model::Club& club);
    static const engine::Table kTable;
};

// Returns the price of one more slot, or nothing when none is for sale.
std::optional<economy::VOPrice> NextTaskSlotPrice(const model::Club& club);

struct IncreaseTaskLimitRequest : economy::Paid {
    economy::PaymentFailure Check(const model::Club& club) const;
    economy::Price Price(const model::Club& club) const;
    void Apply(model::Club& club);
    static const engine::Table kTable;
};

// Pays for other offers. The server picks them and adds them to its answer as a RerollTasksResponse.
struct RerollTasksRequest : economy::Paid {
    economy::Price Price(const model::Club& club) const;
    void Apply(model::Club&) { }
    static const engine::Table kTable;
};
using RerollTasksResponse = NewOffers;

// Moves the expiry of a running challenge 8 hours later.
struct ExtendTimeRequest : economy::Paid {
    core::MongoId TaskId;

    economy::PaymentFailure Check(const model::Club& club) const;
    economy::Price Price(const model::Club& club) const;
    void Apply(model::Club& club);
    static const engine::Table kTable;
};

// Asks the server for an offer of one daily template. It answers as for a reroll.
struct CreateDailyTaskCommand {
    static constexpr bool kForDevelopers = true;

    core::MongoId DailyTemplateId;

    void Apply(model::Club&) { }
    static const engine::Table kTable;
};

}
