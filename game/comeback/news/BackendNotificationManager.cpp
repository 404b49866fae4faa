/*
 * Asks the server for notifications and spreads them to the handlers registered for their types.
 * The answer to a refresh is parsed and published as a message, which this service also receives
 * itself. It then drops the ids it already knows, lets the handlers build popups and publishes
 * those by priority. The known ids stay until Forget, so a notification that the server repeats at
 * a later tick is not handled twice.
 */
#include "comeback/news/BackendNotificationManager.h"

#include "core/InitializableService.h"
#include "model/app/LevelChanges.h"
#include "net/Changes.h"
#include "park/ParkSimulator.h"

#include <algorithm>
#include <map>

namespace comeback {
namespace {

using Send = net::IChanges::Send;

class BackendNotificationManager final : public IBackendNotificationManager,
                                         public core::InitializableService {
public:
    BackendNotificationManager(core::Service<core::IMessageBus> bus, core::Service<net::IChanges> changes)
        : _bus(bus)
        , _changes(changes)
    {
    }

    int PriorityNum() const override { return 7; }

    void AddNotificationHandler(int type, BackendNotificationHandler handler) override
    {
        _handlers[type] = std::move(handler);
    }

    void RefreshNotifications() override
    {
        const auto announce = [this](const net::ExecutionBatchResult& result) {
            // An empty text or a JSON null holds no list, so no message goes out for it.
            if (!result.data.Text.empty() && result.data.Text != "null")
                _bus->Publish(NotificationsReceivedMessage{
                    this, engine::FromJson<GetNotificationsResponse>(result.data.Text)});
        };
        _changes->Make(GetNotificationsCommand(), Send::WithTheOthers, announce, net::LogRefusal,
            net::IChanges::Kind::Hint);
    }

    void SetNotificationFetched(const core::MongoId& id, std::optional<net::TransferData> param,
        const NotificationFetchedHandler& onFetched) override
    {
        // The callback runs before the command is made, so it says nothing about whether the
        // server accepted it.
        if (onFetched)
            onFetched();
        _changes->Make(
            NotificationFetchedCommand{id, std::move(param)}, Send::WithTheOthers, {}, net::LogRefusal);
    }

    const std::set<core::MongoId>& KnownIds() const override { return _knownIDs; }
    void Forget() override { _knownIDs.clear(); }

private:
    void InitializeSelf() override
    {
        On<park::SimTickMessage>([this](auto&) { RefreshNotifications(); });
        On<app::LevelUp>([this](auto&) { RefreshNotifications(); });
        On<NotificationsReceivedMessage>([this](auto& message) { Handle(message.Notifications); });
        IsInitializedSelf = true;
    }

    void Handle(const GetNotificationsResponse& notifications)
    {
        std::vector<feedback::NotificationConfig> popups;
        for (const VOBackendNotification& notification : notifications) {
            const auto handler = _handlers.find(notification.Type);
            // The insertion stands first in the condition, so an id is recorded even if its type
            // has no handler. It also catches an id that occurs twice in one answer.
            if (!_knownIDs.insert(notification.Id).second || handler == _handlers.end())
                continue;
            if (const auto popup = handler->second(notification))
                popups.push_back(*popup);
        }
        // The highest priority goes first, and equal ones keep the order of the answer: 1, 5, 5
        // becomes 5, 5, 1 with the fives as they came. The projection dereferences Data, so a
        // handler's popup must have it.
        std::ranges::stable_sort(
            popups, std::greater(), [](const auto& popup) { return popup.Data->Priority(); });
        for (const feedback::NotificationConfig& popup : popups)
            _bus->Publish(feedback::ShowPopupMessage(this, popup));
    }

    core::Service<core::IMessageBus> _bus;
    core::Service<net::IChanges> _changes;
    std::set<core::MongoId> _knownIDs;
    std::map<int, BackendNotificationHandler> _handlers;
};

}

std::unique_ptr<IBackendNotificationManager> MakeBackendNotificationManager(
    core::Service<core::IMessageBus> bus, core::Service<net::IChanges> changes)
{
    return std::make_unique<BackendNotificationManager>(bus, changes);
}

}
