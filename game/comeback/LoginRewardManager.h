#pragma once

#include "core/MessageBus.h"
#include "core/Services.h"
#include "feedback/popups/NotificationData.h"
#include "model/app/VOLoginRewardData.h"
#include "model/triggers/VOAction.h"

#include <memory>

namespace app {
class IPushNotificationsManager;
}
namespace net {
class IChanges;
}

namespace comeback {

using ILoginRewardData = app::VOLoginRewardData;

struct LoginRewardNotificationData : feedback::BaseNotificationData {
    triggers::Actions Rewards;
};

// Welcomes a player who was away with what the server has kept for him, and sets the reminders that tell him
// of those rewards while he is away. The rules are in model/comeback/LoginReward.h.
class ILoginRewardManager : public core::IService {
public:
    virtual engine::Ref<const ILoginRewardData>
    LoginRewardData() const = 0; // It is empty when nothing waits.
    virtual void UpdateNotificationsAndNotifyServer() = 0; // at each pause and at its end
    virtual void Fetch() = 0; // Takes the rewards, if any wait.
};

std::unique_ptr<ILoginRewardManager> MakeLoginRewardManager(core::Service<core::IMessageBus>,
    core::Service<net::IChanges>, core::Service<app::IPushNotificationsManager>);

}
