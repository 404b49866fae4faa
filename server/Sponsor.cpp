#include "server/Sponsor.h"

#include "model/app/StatisticRules.h"
#include "model/club/LeagueRules.h"
#include "model/economy/PaymentChanges.h"
#include "server/ParkTick.h"

namespace server {
namespace {

constexpr int kDaysForACheque = 7;

// Returns the catalogue entry for the club's league. League 1 is the highest.
const char* ChequeFor(const Club& club)
{
    const auto league = club::GetUserLeagueTemplate(club);
    if (!league || league->League > 10)
        return "sponsor_small";
    return league->League > 5 ? "sponsor_medium" : "sponsor_large";
}

const TickNews kPayments([](Club& club, Call&, park::ParkSimulationResponse& answer) {
    answer.Payments = net::JsonOf(club.User->PendingPayments);
});

}

void BookSponsorPayment(Club& club)
{
    const int days = static_cast<int>(app::GetStatValue(club, app::StatisticTypes::TYPE_DAYS_PLAYED));
    const economy::GetPaymentPrototypesResponse& catalogue = *club.Templates->Payments;
    const auto cheque = catalogue.GetPaymentConfig(ChequeFor(club));
    if (days % kDaysForACheque != 0 || !cheque)
        return;
    club.User->PendingPayments.push_back(engine::MakeRef<economy::VOUserPayment>(economy::VOUserPayment{
        .Id = core::MongoId::CreateNew(),
        .Amount = cheque->Value,
        .Rewards = catalogue.RewardsOf(*cheque, core::EpochTime::NOW()),
        .PackageId = cheque->PackageId,
    }));
}

}
