#include "server/ParkTick.h"

#include "model/net/WebMessagePostData.h"
#include "model/park/VOPark.h"
#include "model/tasks/TaskRules.h"
#include "server/Command.h"

#include <algorithm>
#include <utility>
#include <vector>

namespace server {
namespace {

std::vector<TickNews::Teller>& Tellers()
{
    static std::vector<TickNews::Teller> all;
    return all;
}

// Always the player's own grounds, whatever the request names.
const Method kGetCompleteParkOfUser("park.getCompleteParkOfUser", Method::Repeated::Anew, [](Call& call) {
    const Club club = call.LoadClub();
    const core::EpochTime lastTick = club.LastTick ? core::EpochTime(club.LastTick) : core::EpochTime::NOW();
    const park::VOPark grounds{.Id = club.User->Id,
        .last_sim_update = lastTick.DateTime(),
        .Grounds = club.User->Grounds,
        .Decorations = club.User->Decorations};
    return net::JsonOf(park::GetCompleteParkOfUserResponse{engine::MakeRef<park::VOPark>(grounds)});
});

// The server goes by its own clock, not by the times that the game names. Of the ticks in one batch, the
// first is answered with the news and the others with null, which tells the game nothing.
const Command kUpdateParkSimulation(
    "updateParkSimulation", [](Club& club, const engine::JsonValue&, Call& call) {
        club.LastTick = core::EpochTime::NOW().ToLong();
        club.DaysAway = std::max(club.DaysAway, DaysSinceLastVisit(club));
        park::ParkSimulationResponse answer;
        const tasks::TaskRecords tasksBefore = club.User->Tasks;
        answer.DayChanged = answer.CalendarAdvanced = BeginDay(club);
        if (std::exchange(club.HasHeardNews, true) && !answer.DayChanged)
            return engine::JsonText{"null"};
        answer.CalendarData = club.User->RewardCalendar;
        const tasks::NewOffers offers = tasks::OffersSince(club, tasksBefore);
        answer.NewDailyTasks = offers.Tasks;
        answer.DroppedTasks = offers.Dropped;
        answer.KeptTasks = offers.Kept;
        for (const TickNews::Teller tell : Tellers())
            tell(club, call, answer);
        return net::JsonOf(answer);
    });

}

TickNews::TickNews(Teller teller) { Tellers().push_back(teller); }

}
