#include "economy/PremiumPaymentManager.h"

#include "core/InitializableService.h"
#include "core/Localization.h"
#include "feedback/popups/PopupMessages.h"
#include "model/park/ParkChanges.h"
#include "net/Changes.h"

#include <set>

namespace economy {
namespace {

using Payments = std::vector<engine::Ref<VOUserPayment>>;

class PremiumPaymentManager final : public IPremiumPaymentManager, public core::InitializableService {
public:
    PremiumPaymentManager(core::Service<core::IMessageBus> bus, core::Service<net::IChanges> changes)
        : _bus(bus)
        , _changes(changes)
    {
    }

    PaymentConfigs GetPaymentConfigs(PaymentItemCategory type) const override
    {
        PaymentConfigs entries = _changes->Club().Templates->Payments->PaymentConfigs;
        std::erase_if(entries, [type](const auto& entry) { return entry->PackageType != type; });
        return entries;
    }

    PaymentConfigs GetUnlockedPaymentPackageConfigs() const override
    {
        const auto user = _changes->Club().User;
        PaymentConfigs entries = user ? GetPaymentConfigs(PaymentItemCategory::package) : PaymentConfigs();
        std::erase_if(entries, [&](const auto& entry) {
            return !core::FindById(user->UnlockedPaymentPackages, entry->PackageId);
        });
        return entries;
    }

private:
    void InitializeSelf() override
    {
        On<core::AllInitializedMessage>([this](auto&) { Claim(_changes->Club().User->PendingPayments); });
        On<park::ParkBackendSimulationMessage>([this](auto& message) {
            if (const std::string& reported = message.Simulation.Payments.Text; reported.starts_with('['))
                Claim(engine::FromJson<Payments>(reported));
        });
        On<PaymentFetchedMessage>([this](auto& message) { Announce(message.Payment); });
        IsInitializedSelf = true;
    }

    // The server reports a payment until it has heard of the claim, so the same one may come twice. The list
    // is a copy, because each claim shortens the one in the record.
    void Claim(const Payments payments)
    {
        for (const engine::Ref<VOUserPayment>& payment : payments) {
            if (!_claimed.insert(payment->Id).second)
                continue;
            _changes->Adopt([&](model::Club& club) {
                if (!core::FindById(club.User->PendingPayments, payment->Id))
                    club.User->PendingPayments.push_back(payment);
            });
            _changes->Make(FetchPaymentCommand{.PaymentId = payment->Id});
        }
    }

    void Announce(const engine::Ref<VOUserPayment>& payment)
    {
        const auto data = engine::MakeRef<PaymentSuccessfulNotificationData>();
        data->Title = core::Loca::Get("popup_payment_successful_title");
        data->Content = core::Loca::Get("popup_payment_successful_content");
        data->PaymentData = payment;
        _bus->Publish(feedback::ShowPopupMessage(this, {"PaymentSuccessfulNotification", {}, data}));
    }

    core::Service<core::IMessageBus> _bus;
    core::Service<net::IChanges> _changes;
    std::set<core::MongoId> _claimed; // in this run
};

}

std::unique_ptr<IPremiumPaymentManager> MakePremiumPaymentManager(
    core::Service<core::IMessageBus> bus, core::Service<net::IChanges> changes)
{
    return std::make_unique<PremiumPaymentManager>(bus, changes);
}

}
