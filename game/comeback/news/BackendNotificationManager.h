#pragma once

#include "core/MessageBus.h"
#include "core/Services.h"
#include "feedback/popups/PopupMessages.h"
#include "model/comeback/BackendNotifications.h"

#include <functional>
#include <memory>
#include <optional>
#include <set>

namespace net {
class IChanges;
}

namespace comeback {

struct NotificationsReceivedMessage : core::MessageBase {
    GetNotificationsResponse Notifications;
};

// Returns the popup for a notification, or nothing when there is none or when it asks for one by itself
// later.
using BackendNotificationHandler =
    std::function<std::optional<feedback::NotificationConfig>(const VOBackendNotification&)>;
using NotificationFetchedHandler = std::function<void()>;

// Asks the server for its notifications at each tick and each new level, and hands each to the handler of its
// type, once a run. One that has no handler when it arrives is not shown later.
class IBackendNotificationManager : public core::IService {
public:
    // It replaces an earlier handler of the type, and lives for the whole run.
    virtual void AddNotificationHandler(int type, BackendNotificationHandler handler) = 0;
    virtual void RefreshNotifications() = 0;
    // Tells the server that the player has seen it. `onFetched` runs at once.
    virtual void SetNotificationFetched(const core::MongoId& id, std::optional<net::TransferData> param = {},
        const NotificationFetchedHandler& onFetched = {}) = 0;

    virtual const std::set<core::MongoId>& KnownIds() const = 0;
    virtual void Forget() = 0; // What the server still has is handled again.
};

std::unique_ptr<IBackendNotificationManager> MakeBackendNotificationManager(
    core::Service<core::IMessageBus>, core::Service<net::IChanges>);

}
