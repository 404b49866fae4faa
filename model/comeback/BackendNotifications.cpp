#include "model/comeback/BackendNotifications.h"

#include "model/Change.h"

namespace comeback {

const engine::Table VOBackendNotification::kTable =
    engine::Describe<VOBackendNotification>("VOBackendNotification",
        {
            {"_id", &VOBackendNotification::Id},
            {"type", &VOBackendNotification::Type},
            {"params", &VOBackendNotification::Params},
        });

std::string VOBackendNotification::Param(const std::string& key) const
{
    if (Params.Text.empty())
        return {};
    const engine::JsonDocument document(Params.Text);
    const engine::JsonValue value = document.Root()[key];
    return value ? std::string(value.AsText(value.ToText())) : "";
}

const engine::Table GetNotificationsCommand::kTable =
    model::DescribeChange<GetNotificationsCommand>("getNotifications");

const engine::Table NotificationFetchedCommand::kTable =
    model::DescribeChange<NotificationFetchedCommand>("setNotificationFetched",
        {
            {"notification_id", &NotificationFetchedCommand::NotificationId},
            {"param", &NotificationFetchedCommand::Param},
        });

}
