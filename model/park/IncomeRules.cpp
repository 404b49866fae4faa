#include "model/park/IncomeRules.h"

#include "model/Change.h"
#include "model/club/LeagueRules.h"
#include "model/park/VOIncome.h"

#include <algorithm>
#include <cmath>

namespace park {
namespace {

int64_t SecondsSinceCollection(const model::Club& club)
{
    return club.Now.ToLong() - club.User->Income->LastCollectedTimestamp.ToLong();
}

}

const engine::Table VOIncomeUpgradeTemplate::kTable =
    engine::Describe<VOIncomeUpgradeTemplate>("VOIncomeUpgradeTemplate",
        {
            {"_id", &VOIncomeUpgradeTemplate::Id},
            {"price", &VOIncomeUpgradeTemplate::Price},
            {"stage", &VOIncomeUpgradeTemplate::Stage},
            {"bonus", &VOIncomeUpgradeTemplate::Bonus},
            {"min_level", &VOIncomeUpgradeTemplate::MinLevel},
        });

float GetCurrentIncomePerMinute(const model::Club& club)
{
    const auto league = ::club::GetUserLeagueTemplate(club);
    return club.Templates->Constant("income_per_minute") * (league ? league->IncomeFactor : 1);
}

int GetCurrentMoney(const model::Club& club)
{
    const auto minutes = static_cast<double>(std::max<int64_t>(0, SecondsSinceCollection(club) / 60));
    const double earned = std::floor(minutes * GetCurrentIncomePerMinute(club));
    return static_cast<int>(std::max(0.0, std::min<double>(earned, club.User->Income->MaxMoney)));
}

std::optional<int64_t> SecondsUntilFull(const model::Club& club)
{
    const double rate = GetCurrentIncomePerMinute(club);
    if (rate <= 0)
        return {};
    const double minutes = std::min(std::ceil(club.User->Income->MaxMoney / rate), 1e12);
    return std::max<int64_t>(0, static_cast<int64_t>(minutes) * 60 - SecondsSinceCollection(club));
}

engine::Ref<VOIncomeUpgradeTemplate> GetNextUpgrade(const model::Club& club)
{
    engine::Ref<VOIncomeUpgradeTemplate> next;
    for (const auto& upgrade : club.Templates->IncomeUpgrades) {
        if (upgrade->Stage > club.User->Income->CurrentUpgradeStage
            && (!next || upgrade->Stage < next->Stage))
            next = upgrade;
    }
    return next;
}

bool IsUpgradeAvailable(const model::Club& club)
{
    return UpgradeIncomeRequest().Check(club) == economy::PaymentFailure::None;
}

const engine::Table CollectIncomeCommand::kTable =
    model::DescribeChange<CollectIncomeCommand>("collectIncome",
        {
            {"collected_money", &CollectIncomeCommand::CollectedMoney},
            {"collected_timestamp", &CollectIncomeCommand::Timestamp},
        });

void CollectIncomeCommand::Apply(model::Club& club)
{
    CollectedMoney = GetCurrentMoney(club);
    if (CollectedMoney < 1)
        throw engine::Error("the cash box is empty");
    Timestamp = {club.Now.DateTime().UnixMilliseconds - core::Clocks::ClientServerTimeDiff.count()};
    club.User->Income->LastCollectedTimestamp = club.Now;
    economy::ChangeBalance(club, economy::Currency::Default, CollectedMoney);
    club.Tell(IncomeChangedMessage{&club});
}

const engine::Table UpgradeIncomeRequest::kTable =
    model::DescribeChange<UpgradeIncomeRequest, economy::Paid>("upgradeIncome");

economy::PaymentFailure UpgradeIncomeRequest::Check(const model::Club& club) const
{
    const auto next = GetNextUpgrade(club);
    if (!next)
        return economy::PaymentFailure::Invalid;
    return club.User->CurrentLevel < next->MinLevel ? economy::PaymentFailure::Level
                                                    : economy::PaymentFailure::None;
}

void UpgradeIncomeRequest::Apply(model::Club& club)
{
    const auto next = GetNextUpgrade(club);
    club.User->Income->MaxMoney += next->Bonus;
    club.User->Income->CurrentUpgradeStage = next->Stage;
    club.Tell(IncomeChangedMessage{&club});
}

}
