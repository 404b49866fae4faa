#include "economy/PaymentManager.h"

#include "core/Localization.h"
#include "economy/Bank.h"
#include "economy/SpecialOffersManager.h"
#include "engine/base/Text.h"
#include "engine/text/TextBlock.h"
#include "feedback/Icons.h"
#include "feedback/popups/PopupMessages.h"
#include "model/triggers/UnlockRules.h"

namespace economy {
namespace {

using core::Loca;

// The answer to the purchase of an offer has the verdict inside it; every other answer is the verdict.
PaymentResponse VerdictOf(const net::ExecutionBatchResult& result)
{
    PaymentResponse response{.Request = result.action, .Whole = result.data};
    if (result.data.Text.starts_with('{')) {
        const engine::JsonDocument answer(result.data.Text);
        const engine::JsonValue nested = answer.Root()["payment_response"];
        engine::ReadJson(nested ? nested : answer.Root(), response);
    }
    return response;
}

class PaymentManager final : public IPaymentManager {
public:
    PaymentManager(core::Service<core::IMessageBus> bus, core::Service<net::IChanges> changes)
        : IPaymentManager(changes)
        , _bus(bus)
    {
    }

    void ShowFailMessage(PaymentFailure failure, const Price& price) override { Explain(failure, price, {}); }

private:
    net::IChanges::Answer Verdict(const Price& price, Performed performed) override
    {
        return [this, price, performed](const net::ExecutionBatchResult& result) {
            AdoptNewOffers(*_changes, result);
            const PaymentResponse response = VerdictOf(result);
            const bool succeeded = response.Result == PaymentResultIdent::Success;
            if (!succeeded)
                Explain(response.ErrorReason, price, response.Exception);
            if (performed)
                performed(response);
            if (succeeded)
                _bus->Publish(PaymentSuccessMessage{this, response.Request});
        };
    }

    void Ask(const Confirmation& question, const Price& price, std::function<void()> confirmed) override
    {
        feedback::NotificationDelegate onClose;
        if (question.OnClose)
            onClose = [closed = question.OnClose](auto&) { closed(); };
        _bus->Publish(feedback::ShowPopupMessage(this,
            feedback::CreatePopupNotificationConfig(
                question.Title, question.Content, [confirmed](auto&) { confirmed(); }, price.Totals(),
                question.Icon, onClose, question.ButtonKey)));
    }

    void Explain(PaymentFailure failure, const Price& price, const std::string& detail)
    {
        const bool lacksMoney =
            failure == PaymentFailure::Balance || failure == PaymentFailure::BalancePremium;
        if (lacksMoney && !price.Parts.empty())
            ShowInsufficientAlert(FindShortage(_changes->Club(), price).value_or(price.First()));
        else if (failure == PaymentFailure::Level)
            ShowError(Loca::Get("purchase_fail_level"));
        else
            ShowError(detail.empty() ? Loca::Get("purchase_fail_unknown") : engine::WithoutMarkup(detail));
    }

    void ShowError(const std::string& text) { _bus->Publish(feedback::ShowErrorMessage(this, text)); }

    void ShowInsufficientAlert(const VOPrice& price)
    {
        const std::string stem = "purchase_error_balance_" + engine::ToLower(engine::NameOf(price.Currency));
        const auto data = engine::MakeRef<feedback::StandardNotificationData>();
        data->Title = Loca::Get(stem + "_title");
        data->Content = Loca::Get(stem + "_text");
        data->Icon = feedback::Icons::GetIconForCurrency(price.Currency);
        data->Prices = {price};
        _bus->Publish(
            feedback::ShowPopupMessage(this, {"StandardNotification", {WayToMore(price.Currency)}, data}));
    }

    feedback::NotificationButton WayToMore(Currency missing)
    {
        const model::Club& club = _changes->Club();
        if (missing == Currency::Dust || missing == Currency::Friend_point) // The bank has neither.
            return {Loca::Get("alert_button_ok")};
        if (missing != Currency::Premium && BalanceOf(club, Currency::Premium) > 0) {
            if (!triggers::IsFeatureUnlocked(club, triggers::UnlockableFeature::Bank))
                return {Loca::Get("alert_button_ok")};
            const BankMode tab =
                missing == Currency::Default ? BankMode::ExchangeGold : BankMode::ExchangeBoosterPoints;
            return {Loca::Get("alert_button_bank"), [this, tab](auto&) { OpenBank(*_bus, tab); }};
        }
        return {Loca::Get("alert_button_premium_shop"), [this](auto&) { OpenPaymentWindow(*_bus); }};
    }

    core::Service<core::IMessageBus> _bus;
};

}

std::unique_ptr<IPaymentManager> MakePaymentManager(
    core::Service<core::IMessageBus> bus, core::Service<net::IChanges> changes)
{
    return std::make_unique<PaymentManager>(bus, changes);
}

}
