#include "model/match_flow/VOGameReward.h"

#include "engine/base/Table.h"

namespace match_flow {

const engine::Table VOGameReward::kTable = engine::Describe<VOGameReward>("VOGameReward",
    {
        {"_id", &VOGameReward::Id},
        {"game_id", &VOGameReward::GameId},
        {"game_template_id", &VOGameReward::GameTemplateId},
        {"result", &VOGameReward::Result},
        {"is_home_team", &VOGameReward::IsHomeTeam},
        {"player_ids", &VOGameReward::UsedPlayerIds},
        {"bonus_player_xp", &VOGameReward::BonusPlayerXp},
        {"opponent_elo", &VOGameReward::OpponentElo},
        {"own_elo_change", &VOGameReward::OwnEloChange},
        {"scored_goals", &VOGameReward::ScoredGoals},
        {"opponent_goals", &VOGameReward::OpponentGoals},
        {"is_offline_game", &VOGameReward::IsOfflineGame},
        {"user_left", &VOGameReward::UserLeft},
        {"collected", &VOGameReward::IsCollected},
    });

}
