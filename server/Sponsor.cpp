#include "server/Sponsor.h"

#include "model/app/StatisticRules.h"
#include "model/club/VOUserLeagueInfo.h"
#include "model/economy/PaymentChanges.h"
#include "server/ParkTick.h"

#include <cstdlib>

namespace server {
namespace {

constexpr int kDaysForACheque = 7;

// Returns the catalogue entry for the club's league. League 1 is the highest.
const char* ChequeFor(const Club& club)
{
    const std::string id = club.User->LeagueInfo ? club.User->LeagueInfo->CurrentLeague.Value() : "";
    const int league = std::atoi(id.substr(id.rfind('_') + 1).c_str());
    return league < 1 || league > 10 ? "sponsor_small" : league > 5 ? "sponsor_medium" : "sponsor_large";
}

const TickNews kPayments([](Club& club, Call&, park::ParkSimulationResponse& answer) {
    answer.Payments = net::JsonOf(club.User->PendingPayments);
});

}

void BookSponsorPayment(Club& club)
{
    const int days = static_cast<int>(app::GetStatValue(club, app::StatisticTypes::TYPE_DAYS_PLAYED));
    const auto cheque = club.Templates->Payments->GetPaymentConfig(ChequeFor(club));
    if (days % kDaysForACheque != 0 || !cheque)
        return;
    club.User->PendingPayments.push_back(engine::MakeRef<economy::VOUserPayment>(economy::VOUserPayment{
        .Id = core::MongoId::CreateNew(), .Amount = cheque->Value, .PackageId = cheque->PackageId}));
}

}
