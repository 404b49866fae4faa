#include "model/online/TurnPlans.h"

#include "engine/base/Table.h"
#include "model/match_flow/VOGame.h"

#include <array>
#include <map>

namespace online {
namespace {

constexpr const char* kNoPlan = "[]";

using Turns = std::map<int, std::array<std::optional<std::string>, 2>>;

void AddPlans(
    Turns& turns, size_t side, const core::MongoId& user, const std::vector<RelayEventStruct>& events)
{
    int lastId = 0;
    std::optional<int> turn;
    for (const RelayEventStruct& event : events) {
        if (event.UserId != user || event.EventCode == EventCode::EventAck || event.Id <= lastId)
            continue;
        lastId = event.Id;
        if (event.EventCode == EventCode::TurnFinished && event.Number()) {
            turn = event.Number();
            turns[*turn];
        } else if (event.EventCode == EventCode::TurnExecute && turn && !turns[*turn][side]) {
            turns[*turn][side] = event.Text();
        }
    }
}

}

const engine::Table TurnPlans::kTable =
    engine::Describe<TurnPlans>("TurnPlans", {{"home", &TurnPlans::Home}, {"away", &TurnPlans::Away}});

std::vector<TurnPlans> PlansOfTurns(
    const match_flow::VOGame& record, const std::vector<RelayEventStruct>& events)
{
    Turns turns;
    for (size_t side = 0; side < 2; ++side)
        AddPlans(turns, side, record.Teams.at(side)->UserId, events);
    std::vector<TurnPlans> plans;
    for (int number = 1; turns.contains(number); ++number) {
        const auto& [home, away] = turns[number];
        if ((home && away) || turns.contains(number + 1))
            plans.push_back({home.value_or(kNoPlan), away.value_or(kNoPlan)});
    }
    return plans;
}

}
