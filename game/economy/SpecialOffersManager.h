#pragma once

#include "core/MessageBus.h"
#include "core/Services.h"
#include "feedback/popups/NotificationData.h"
#include "model/economy/OfferChanges.h"

#include <memory>

namespace net {
class IChanges;
struct ExecutionBatchResult;
}

namespace economy {

class IPaymentManager;

// The data of SpecialOffersNotification.
struct SpecialOffersNotificationData : feedback::BaseNotificationData {
    ui::WindowMode WindowMode() const override
    {
        return ui::WindowMode::ShowOverlay | ui::WindowMode::ShowBalance;
    }

    bool Equals(const BaseNotificationData& other) const override
    {
        const auto* const same = dynamic_cast<const SpecialOffersNotificationData*>(&other);
        return same && same->Offers == Offers;
    }

    SpecialOffers Offers; // at least one
};

// Shows the open offers after the login and whenever one is added, sells them, and ends them.
class ISpecialOffersManager : public core::IService {
public:
    // Returns the offers that come first: those that are not common, or else all.
    virtual SpecialOffers GetFeaturedOffers() const = 0;
    // Returns an empty template for an unknown id.
    virtual engine::Ref<VOSpecialOfferTemplate> GetTemplate(const core::MongoId& id) const = 0;

    virtual void Show() = 0;
    virtual void BuySpecialOffer(const VOSpecialOffer& offer) = 0; // It asks the player first.
    virtual void ExpireOffers() = 0; // Ends those that are over.
};

std::unique_ptr<ISpecialOffersManager> MakeSpecialOffersManager(
    core::Service<core::IMessageBus>, core::Service<net::IChanges>, core::Service<IPaymentManager>);

// Replaces the club's offers when the server's answer to a change brings "new_offers".
void AdoptNewOffers(net::IChanges& changes, const net::ExecutionBatchResult& result);

}
