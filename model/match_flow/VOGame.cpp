#include "model/match_flow/VOGame.h"

#include "engine/base/Table.h"

namespace match_flow {

const engine::Table VOGame::kTable = engine::Describe<VOGame>("VOGame",
    {
        {"_id", &VOGame::Id},
        {"template_id", &VOGame::GameTemplateId},
        {"Teams", &VOGame::Teams},
        {"random_seed", &VOGame::RandomSeed},
        {"IsOffline", &VOGame::IsOffline},
    });

}
