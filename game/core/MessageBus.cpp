#include "core/MessageBus.h"

#include "core/Logger.h"

#include <fmt/format.h>

#include <chrono>

namespace core {

const std::shared_ptr<IMessageProxy>& DefaultMessageProxy::Instance()
{
    static const std::shared_ptr<IMessageProxy> instance = std::make_shared<DefaultMessageProxy>();
    return instance;
}

void DefaultMessageProxy::Deliver(const MessageBase& message, IMessageSubscription& subscription)
{
    subscription.Deliver(message);
}

MessengerSubscriptionException::MessengerSubscriptionException(
    const std::type_info& messageType, const std::string& reason, std::exception_ptr innerException)
    : Error(fmt::format(ERROR_TEXT, engine::TypeName(messageType), reason))
    , InnerException(std::move(innerException))
{
}

engine::Subscription MessageBus::Add(const std::type_info& type,
    std::unique_ptr<IMessageSubscription> subscription, const std::shared_ptr<IMessageProxy>& proxy)
{
    if (!proxy)
        throw engine::ArgumentError("proxy");
    const auto item = std::make_shared<SubscriptionItem>(std::move(subscription), proxy);
    const std::lock_guard lock(_subscriptions->Padlock);
    _subscriptions->Channels[&type].push_back(item);
    return engine::Subscription([subscriptions = std::weak_ptr(_subscriptions), &type, item] {
        item->HasEnded = true;
        if (const auto all = subscriptions.lock()) {
            const std::lock_guard lock(all->Padlock);
            std::erase(all->Channels[&type], item);
        }
    });
}

void MessageBus::Deliver(const std::type_info& type, const MessageBase& message)
{
    Items items;
    {
        const std::lock_guard lock(_subscriptions->Padlock);
        if (const auto found = _subscriptions->Channels.find(&type); found != _subscriptions->Channels.end())
            items = found->second;
    }
    for (const auto& item : items) {
        if (item->HasEnded || !item->Subscription->ShouldAttemptDelivery(message))
            continue;
        try {
            item->Proxy->Deliver(message, *item->Subscription);
        } catch (const engine::NullReference&) {
            throw;
        } catch (...) {
            Logger::Log("[Exception:r]Exception in MessageBus.PublishInternal: "
                    + engine::DescribeCurrentException() + "\n" + engine::StackOfCurrentException(),
                LogLevel::Error);
        }
    }
}

void MessageBus::PublishAsync(const WaitingMessage& message, AsyncCallback callback)
{
    const std::lock_guard lock(_deliveriesPadlock);
    std::erase_if(_deliveries, [](auto& delivery) {
        return delivery.wait_for(std::chrono::seconds::zero()) == std::future_status::ready;
    });
    _deliveries.push_back(std::async(std::launch::async, [this, message, callback = std::move(callback)] {
        std::exception_ptr failure;
        try {
            Publish(message);
        } catch (...) {
            failure = std::current_exception();
        }
        if (callback)
            callback(failure);
    }));
}

std::string MessageBus::GetSubscrtiptionLog() const
{
    std::string log;
    const std::lock_guard lock(_subscriptions->Padlock);
    for (const auto& [type, items] : _subscriptions->Channels) {
        log += fmt::format("{}: {}\n", engine::TypeName(*type), items.size());
        for (const auto& item : items)
            log += "\t" + item->Subscription->GetSubscribersType() + "\n";
    }
    return log;
}

std::unique_ptr<IMessageBus> MakeMessageBus() { return std::make_unique<MessageBus>(); }

}
