#include "model/club/VOPlayerLevelTemplate.h"

#include "engine/base/Table.h"

namespace club {

const engine::Table VOPlayerLevelTemplate::kTable =
    engine::Describe<VOPlayerLevelTemplate>("VOPlayerLevelTemplate",
        {
            {"_id", &VOPlayerLevelTemplate::Id},
            {"level", &VOPlayerLevelTemplate::Level},
            {"needed_xp", &VOPlayerLevelTemplate::NeededXp},
            {"stat_point_gain", &VOPlayerLevelTemplate::StatPointGain},
        });

const engine::Table VOPlayerNames::kTable = engine::Describe<VOPlayerNames>("VOPlayerNames",
    {
        {"first_names", &VOPlayerNames::FirstNames},
        {"last_names", &VOPlayerNames::LastNames},
    });

}
