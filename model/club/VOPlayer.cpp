#include "model/club/VOPlayer.h"

#include "engine/base/Table.h"

namespace club {

const engine::Table VOPlayer::kTable = engine::Describe<VOPlayer>("VOPlayer",
    {
        {"_id", &VOPlayer::Id},
        {"player_type", &VOPlayer::PlayerType},
        {"player_quality", &VOPlayer::PlayerQuality},
        {"name", &VOPlayer::Name},
        {"contract_max_time", &VOPlayer::MaxContractTime},
        {"contract_current_time", &VOPlayer::CurrentContractTime},
        {"cm_inc_count", &VOPlayer::ContractMaxIncreaseCount},
        {"matches_played", &VOPlayer::MatchesPlayed},
        {"xp", &VOPlayer::Xp},
        {"level", &VOPlayer::Level},
        {"max_level", &VOPlayer::MaxLevel},
        {"current_stamina", &VOPlayer::CurrentStamina},
        {"last_stamina_refill", &VOPlayer::LastStaminaRefill},
        {"available_stat_points", &VOPlayer::AvailableStatPoints},
        {"Stats", &VOPlayer::Stats},
        {"stat_limits", &VOPlayer::StatLimits},
        {"avatar", &VOPlayer::Avatar},
        {"unique", &VOPlayer::Unique},
        {"template_id", &VOPlayer::TemplateId},
    });

}
