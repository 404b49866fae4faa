#include "match/GameTeam.h"

#include "engine/base/ComputedField.h"

namespace match {
namespace {

std::string UserIdOf(const GameTeam& team) { return team.Data ? team.UserId().Value() : ""; }

}

const engine::Table GameTeam::kTable = engine::Describe<GameTeam>(
    "GameTeam", {{"goals", &GameTeam::Goals}, engine::ComputedField<GameTeam, &UserIdOf>("user_id")});

}
