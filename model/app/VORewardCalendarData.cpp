#include "model/app/VORewardCalendarData.h"

#include "engine/base/Table.h"

namespace app {

const engine::Table VORewardCalendarData::kTable =
    engine::Describe<VORewardCalendarData>("VORewardCalendarData",
        {
            {"login_days", &VORewardCalendarData::LoginDays},
            {"Month", &VORewardCalendarData::Month},
            {"reward_collectible", &VORewardCalendarData::RewardCollectible},
        });

}
