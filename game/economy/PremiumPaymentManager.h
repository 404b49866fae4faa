#pragma once

#include "core/MessageBus.h"
#include "core/Services.h"
#include "feedback/popups/NotificationData.h"
#include "model/economy/PaymentChanges.h"

#include <memory>
#include <vector>

namespace net {
class IChanges;
}

namespace economy {

using PaymentConfigs = std::vector<engine::Ref<VOPaymentConfig>>;

// The data of PaymentSuccessfulNotification.
struct PaymentSuccessfulNotificationData : feedback::BaseNotificationData {
    engine::Ref<VOUserPayment> PaymentData;
};

// Fetches the payments that the server has booked for the club, each once, and knows the catalogue.
class IPremiumPaymentManager : public core::IService {
public:
    // Both return entries of the catalogue in its order.
    virtual PaymentConfigs GetPaymentConfigs(PaymentItemCategory type) const = 0;
    virtual PaymentConfigs GetUnlockedPaymentPackageConfigs() const = 0;
};

std::unique_ptr<IPremiumPaymentManager> MakePremiumPaymentManager(
    core::Service<core::IMessageBus>, core::Service<net::IChanges>);

}
