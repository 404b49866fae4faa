#include "model/park/ParkChanges.h"

#include "model/Change.h"
#include "model/app/StatisticRules.h"

namespace park {

const engine::Table UpdateParkSimulationCommand::kTable =
    model::DescribeChange<UpdateParkSimulationCommand>("updateParkSimulation",
        {
            {"absent_seconds", &UpdateParkSimulationCommand::AbsentSeconds},
            {"new_sim_update", &UpdateParkSimulationCommand::NewSimUpdate},
        });

const engine::Table ParkSimulationResponse::kTable =
    engine::Describe<ParkSimulationResponse>("ParkSimulationResponse",
        {
            {"day_changed", &ParkSimulationResponse::DayChanged},
            {"calendar_advanced", &ParkSimulationResponse::CalendarAdvanced},
            {"calendar_data", &ParkSimulationResponse::CalendarData},
            {"pending_payments", &ParkSimulationResponse::Payments},
            {"daily_tasks", &ParkSimulationResponse::NewDailyTasks},
            {"dropped_tasks", &ParkSimulationResponse::DroppedTasks},
            {"kept_tasks", &ParkSimulationResponse::KeptTasks},
            {"friend_news", &ParkSimulationResponse::FriendNews},
            {"gifts_info", &ParkSimulationResponse::GiftsInfo},
        });

void CountNewDay(model::Club& club, std::map<std::string, float> statisticsAtDaysEnd)
{
    for (const auto& [name, value] : statisticsAtDaysEnd) {
        if (name.ends_with(app::StatisticTypes::TYPE_DAILY))
            app::SetStat(club, name, app::GetStatValue(club, name) - value);
    }
    app::IncrementStat(club, app::StatisticTypes::TYPE_DAYS_PLAYED);
}

}
