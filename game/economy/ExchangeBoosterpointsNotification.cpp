#include "economy/ExchangeBoosterpointsNotification.h"

#include "core/Localization.h"
#include "economy/PaymentManager.h"
#include "engine/base/Text.h"
#include "feedback/Icons.h"
#include "feedback/PriceDisplayConfig.h"
#include "feedback/popups/BaseNotification.h"
#include "model/economy/ExchangeChanges.h"

#include <cmath>

namespace economy {
namespace {

// Asks for as many gems as bring at least the missing points. Its button exchanges without a further
// question.
class ExchangeBoosterpointsNotification final
    : public feedback::AbstractNotification<ExchangeBoosterpointsNotificationData> {
public:
    void ExchangeBoosterPoints()
    {
        if (!IsOpen())
            return;
        Close();
        _payments->ExecuteRequest(ExchangeBoosterPointsRequest{.DiamondAmount = _premium});
    }

    static const engine::Table kTable;

private:
    void ProcessData(const ExchangeBoosterpointsNotificationData& data) override
    {
        const float rate = ExchangeRate(_changes->Club(), Currency::Booster_point);
        _premium = engine::ToInt32(std::ceil(static_cast<float>(data.RemainingBoosterPoints) / rate));
        _frame->SetIcon(feedback::Icons::GetIconForCurrency(Currency::Booster_point));
        _frame->SetText(core::Loca::Get(
            "popup_exchange_booster_points_content", {{"amount", data.RemainingBoosterPoints}}));
        _premiumPrice->SetPrice(VOPrice{Currency::Premium, _premium});
    }

    engine::Handle<feedback::PriceDisplayConfig> _premiumPrice;
    int _premium = 0;
    core::EnsuredService<net::IChanges> _changes;
    core::EnsuredService<IPaymentManager> _payments;
};

const engine::Table ExchangeBoosterpointsNotification::kTable =
    engine::Describe<ExchangeBoosterpointsNotification, feedback::BaseNotification>(
        "ExchangeBoosterpointsNotification",
        {{"PremiumPrice", &ExchangeBoosterpointsNotification::_premiumPrice}},
        {{"ExchangeBoosterPoints", &ExchangeBoosterpointsNotification::ExchangeBoosterPoints}});

}
}
