#pragma once

#include "core/MessageBus.h"
#include "core/Services.h"
#include "engine/base/Enum.h"
#include "model/core/DateTime.h"
#include "model/core/MongoId.h"

#include <cstdint>
#include <memory>
#include <string>

namespace app {

NAMED_ENUM(
    PushNotificationType, IncomeFull, StaminaFull, NewDailyTask, TaskExpired, LoginReward, DebugTest = 15)

// A reminder has come due that the game itself is to show.
struct ReminderDueMessage : core::MessageBase {
    std::string Title;
    std::string Text;
};

// Reminds the player at a certain time: in the game while it has the focus, and otherwise on the desktop,
// also after the game has ended. Of a type and a unique id, which may be empty, there is one reminder at
// most. Those of a type that the player has switched off are neither scheduled nor kept.
class IPushNotificationsManager : public core::IService {
public:
    // The time is by the device's clock, as that of an EpochTime. One that has passed only cancels.
    virtual void SendNotification(PushNotificationType type, const std::string& title,
        const std::string& message, core::DateTime time, const core::MongoId& uniqueId = {}) = 0;
    virtual void CancelNotification(PushNotificationType type, const core::MongoId& uniqueId = {}) = 0;
    virtual void CancelAllNotifications() = 0;
};

// Read as an unsigned number, the id has the type as its last two decimal digits.
int32_t GetNotificationId(PushNotificationType type, const core::MongoId& uniqueId);

std::unique_ptr<IPushNotificationsManager> MakePushNotificationsManager(core::Service<core::IMessageBus>);

}
