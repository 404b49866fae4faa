#pragma once

#include "engine/base/Values.h"
#include "model/Club.h"
#include "model/app/VORewardCalendarData.h"
#include "model/core/Message.h"
#include "model/tasks/VOTask.h"

namespace park {

// The game's regular poll of the server. Only the server knows its effect, and tells it in the answer.
struct UpdateParkSimulationCommand {
    int AbsentSeconds = 0; // since the last one, a day at most
    int64_t NewSimUpdate = 0; // unix seconds by the server's clock

    void Apply(model::Club&) { }
    static const engine::Table kTable;
};

// The answer to the poll. A member of free form is empty when there is no news, and its subject reads it.
struct ParkSimulationResponse {
    bool DayChanged = false;
    bool CalendarAdvanced = false;
    engine::Ref<app::VORewardCalendarData> CalendarData;
    engine::JsonText Payments;
    // The offers of the day that this tick has begun, as the three lists of tasks::NewOffers.
    std::vector<engine::Ref<tasks::VOTask>> NewDailyTasks;
    std::vector<core::MongoId> DroppedTasks, KeptTasks;
    engine::JsonText FriendNews;
    std::vector<std::string> GiftsInfo; // Nothing reads it.

    static const engine::Table kTable;
};

// The server has answered a tick. The day's counters, calendar and tasks are in the club's record already.
struct ParkBackendSimulationMessage : core::MessageBase {
    ParkSimulationResponse Simulation;
};

// Counts another day played, and lets the daily counters begin anew. The game hears of a new day later than
// the server, so what it has counted since the old day's end stays.
void CountNewDay(model::Club& club, std::map<std::string, float> statisticsAtDaysEnd);

}
