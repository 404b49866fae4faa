#include "model/club/RestedLineup.h"

#include "model/club/PlayerRules.h"
#include "model/club/TeamRules.h"

#include <algorithm>

namespace club {

// The moment is searched for, because the pace changes when a physio's time runs out.
core::EpochTime WhenLineupIsRested(const model::Club& club)
{
    constexpr int64_t kMonth = 31 * 86400;
    const Players lineup = GetTeamPlayers(club);
    const auto isRestedAt = [&](int64_t time) {
        return std::ranges::all_of(lineup, [&](const auto& player) {
            return StaminaAt(club, *player, core::EpochTime(time)).Current >= MaxStaminaOf(*player);
        });
    };
    int64_t tired = club.Now.ToLong(), rested = tired + kMonth;
    if (isRestedAt(tired) || !isRestedAt(rested))
        return {};
    while (rested - tired > 1) {
        const int64_t middle = tired + (rested - tired) / 2;
        (isRestedAt(middle) ? rested : tired) = middle;
    }
    return core::EpochTime(rested);
}

}
