#include "model/comeback/LoginReward.h"

#include "model/Change.h"
#include "model/app/VOLoginRewardData.h"

#include <algorithm>

namespace comeback {
namespace {

using Templates = std::vector<engine::Ref<VOLoginRewardTemplate>>;

Templates WaitingTemplates(const model::Club& club)
{
    Templates waiting;
    if (!club.User->LoginReward)
        return waiting;
    const Templates& all = club.Templates->LoginRewards->Templates;
    for (const int id : club.User->LoginReward->TemplateIds) {
        const auto found = std::ranges::find_if(all, [id](const auto& reward) { return reward->Id == id; });
        if (found != all.end())
            waiting.push_back(*found);
    }
    return waiting;
}

}

const engine::Table VOLoginRewardTemplate::kTable =
    engine::Describe<VOLoginRewardTemplate>("VOLoginRewardTemplate",
        {
            {"_id", &VOLoginRewardTemplate::Id},
            {"days_not_played", &VOLoginRewardTemplate::DaysNotPlayed},
            {"rewards", &VOLoginRewardTemplate::Rewards},
        });

const engine::Table GetLoginRewardTemplatesResponse::kTable =
    engine::Describe<GetLoginRewardTemplatesResponse>(
        "GetLoginRewardTemplatesResponse", {{"Templates", &GetLoginRewardTemplatesResponse::Templates}});

bool IsLoginRewardWaiting(const model::Club& club) { return !WaitingTemplates(club).empty(); }

triggers::Actions WaitingLoginRewards(const model::Club& club)
{
    triggers::Actions rewards;
    for (const auto& waiting : WaitingTemplates(club))
        rewards.insert(rewards.end(), waiting->Rewards.begin(), waiting->Rewards.end());
    return rewards;
}

void OfferLoginReward(model::Club& club, int64_t daysAway)
{
    int highest = 0;
    for (const auto& waiting : WaitingTemplates(club))
        highest = std::max(highest, waiting->DaysNotPlayed);
    for (const auto& reward : club.Templates->LoginRewards->Templates) {
        if (reward->DaysNotPlayed > daysAway || reward->DaysNotPlayed <= highest)
            continue;
        highest = reward->DaysNotPlayed;
        club.User->LoginReward = engine::MakeRef<app::VOLoginRewardData>();
        club.User->LoginReward->TemplateIds = {reward->Id};
    }
}

const engine::Table FetchLoginRewardCommand::kTable = model::DescribeChange<FetchLoginRewardCommand>(
    "fetchLoginReward", {{"action_params", &FetchLoginRewardCommand::ActionParams}});

void FetchLoginRewardCommand::Apply(model::Club& club)
{
    if (!IsLoginRewardWaiting(club))
        throw engine::Error("no login reward waits");
    triggers::RunActions(club, WaitingLoginRewards(club), ActionParams);
    club.User->LoginReward = nullptr;
}

const engine::Table UpdateLoginRewardCommand::kTable =
    model::DescribeChange<UpdateLoginRewardCommand>("updateLoginReward");

}
