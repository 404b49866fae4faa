#include "model/comeback/RewardCalendar.h"

#include "model/Change.h"
#include "model/app/VORewardCalendarData.h"

#include <iterator>

namespace comeback {

const engine::Table VORewardCalendarTemplate::kTable =
    engine::Describe<VORewardCalendarTemplate>("VORewardCalendarTemplate",
        {
            {"_id", &VORewardCalendarTemplate::Month},
            {"rewards", &VORewardCalendarTemplate::Rewards},
            {"default_reward", &VORewardCalendarTemplate::DefaultReward},
        });

const engine::Table GetRewardCalendarTemplatesResponse::kTable =
    engine::Describe<GetRewardCalendarTemplatesResponse>("GetRewardCalendarTemplatesResponse",
        {{"Templates", &GetRewardCalendarTemplatesResponse::Templates}});

engine::Ref<VORewardCalendarTemplate> GetCurrentMonth(const model::Club& club)
{
    for (const auto& month : club.Templates->RewardCalendar->Templates) {
        if (month->Month == club.User->RewardCalendar->Month)
            return month;
    }
    return {};
}

engine::Ref<triggers::VOAction> GetReward(const model::Club& club, int day)
{
    const auto month = GetCurrentMonth(club);
    if (!month || day < 1)
        return {};
    return day > std::ssize(month->Rewards) ? month->DefaultReward : month->Rewards[day - 1];
}

bool IsCalendarRewardWaiting(const model::Club& club)
{
    const auto& calendar = club.User->RewardCalendar;
    return calendar && calendar->RewardCollectible && GetReward(club, calendar->LoginDays);
}

const engine::Table CollectCalendarRewardCommand::kTable =
    model::DescribeChange<CollectCalendarRewardCommand>(
        "collectCalendarReward", {{"action_params", &CollectCalendarRewardCommand::ActionParams}});

void CollectCalendarRewardCommand::Apply(model::Club& club)
{
    if (!IsCalendarRewardWaiting(club))
        throw engine::Error("no reward of the calendar waits");
    app::VORewardCalendarData& calendar = *club.User->RewardCalendar;
    triggers::RunActions(club, {GetReward(club, calendar.LoginDays)}, ActionParams);
    calendar.RewardCollectible = false;
}

}
