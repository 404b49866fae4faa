#include "core/MessageBus.h"

#include "core/Logger.h"

#include <algorithm>
#include <vector>

namespace core {

// The subscriptions to one message type. While a delivery runs none is removed, so that a handler may end any
// of them, itself included.
struct MessageBus::Channel {
    struct Entry {
        MessageBus::Handler handler;
        Filter accepts;
        bool ended = false;
    };
    std::vector<std::unique_ptr<Entry>> entries;
    int deliveries = 0;
    bool untidy = false;

    void Tidy()
    {
        if (deliveries > 0 || !untidy)
            return;
        untidy = false;
        const auto ended =
            std::ranges::stable_partition(entries, [](const auto& entry) { return !entry->ended; });
        const std::vector<std::unique_ptr<Entry>> gone(
            std::move_iterator(ended.begin()), std::move_iterator(ended.end()));
        entries.erase(ended.begin(), ended.end()); // before what the handlers held goes, which may end others
    }
};

engine::Subscription MessageBus::Add(const std::type_info& type, Handler handler, Filter accepts)
{
    std::shared_ptr<Channel>& channel = _channels[&type];
    if (!channel)
        channel = std::make_shared<Channel>();
    auto entry = std::make_unique<Channel::Entry>(std::move(handler), std::move(accepts));
    const auto end = [from = std::weak_ptr(channel), entry = entry.get()] {
        if (const auto channel = from.lock()) {
            entry->ended = channel->untidy = true;
            channel->Tidy();
        }
    };
    channel->entries.push_back(std::move(entry));
    return engine::Subscription(end);
}

void MessageBus::Deliver(const std::type_info& type, const MessageBase& message)
{
    const auto found = _channels.find(&type);
    if (found == _channels.end())
        return;

    struct Delivery {
        explicit Delivery(Channel& channel)
            : channel(channel)
        {
            ++channel.deliveries;
        }
        ~Delivery()
        {
            --channel.deliveries;
            channel.Tidy();
        }
        Channel& channel;
    };
    Channel& channel = *found->second;
    const Delivery delivery(channel);
    const size_t count = channel.entries.size();
    for (size_t i = 0; i < count; ++i) {
        Channel::Entry& entry = *channel.entries[i];
        if (entry.ended || (entry.accepts && !entry.accepts(message)))
            continue;
        try {
            entry.handler(message);
        } catch (const engine::NullReference&) {
            throw;
        } catch (...) {
            Logger::Log("[Exception:r]Exception in MessageBus.PublishInternal: "
                    + engine::DescribeCurrentException() + "\n" + engine::StackOfCurrentException(),
                LogLevel::Error);
        }
    }
}

std::unique_ptr<IMessageBus> MakeMessageBus() { return std::make_unique<MessageBus>(); }

}
