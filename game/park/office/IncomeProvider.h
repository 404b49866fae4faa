#pragma once

#include "core/MessageBus.h"
#include "core/Services.h"
#include "feedback/popups/NotificationData.h"

#include <memory>

namespace economy {
class IPaymentManager;
}
namespace net {
class IChanges;
}

namespace park {

struct CollectIncomeNotificationData : feedback::StandardNotificationData {
    // The coins are seen to land.
    ui::WindowMode WindowMode() const override
    {
        return ui::WindowMode::ShowOverlay | ui::WindowMode::ShowBalance;
    }

    int CollectedMoney = 0;
    bool UpgradeAvailable = false;
    int NextUpgradeLevel = 0; // It is 0 when the box is as large as can be.
};

// What the club earns while time passes. Amounts and times are answered by model/park/IncomeRules.h.
class IIncomeProvider : public core::IService {
public:
    virtual void CollectIncome() = 0; // Does nothing while the cash box is empty.
    virtual void UpgradeIncome() = 0; // Asks with the price, if there is an upgrade for the club's level.
};

std::unique_ptr<IIncomeProvider> MakeIncomeManager(
    core::Service<core::IMessageBus>, core::Service<net::IChanges>, core::Service<economy::IPaymentManager>);

}
