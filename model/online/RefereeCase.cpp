#include "model/online/RefereeCase.h"

#include "engine/base/Table.h"

namespace online {

const engine::Table RefereeCase::kTable = engine::Describe<RefereeCase>("RefereeCase",
    {
        {"game", &RefereeCase::Record},
        {"template", &RefereeCase::Template},
        {"turns", &RefereeCase::Turns},
    });

const engine::Table RefereeAnswer::kTable = engine::Describe<RefereeAnswer>("RefereeAnswer",
    {
        {"finding", &RefereeAnswer::Finding},
        {"home_goals", &RefereeAnswer::HomeGoals},
        {"away_goals", &RefereeAnswer::AwayGoals},
    });

}
