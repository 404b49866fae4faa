#include "core/MessageBus.h"

#include "core/Logger.h"

namespace core {

engine::Subscription MessageBus::Add(const std::type_info& type, Handler handler, Filter accepts)
{
    return _channels[&type].Subscribe(
        [handler = std::move(handler), accepts = std::move(accepts)](const MessageBase& message) {
            if (accepts && !accepts(message))
                return;
            try {
                handler(message);
            } catch (const engine::NullReference&) {
                throw;
            } catch (...) {
                Logger::Log("[Exception:r]Exception in MessageBus.PublishInternal: "
                        + engine::DescribeCurrentException() + "\n" + engine::StackOfCurrentException(),
                    LogLevel::Error);
            }
        });
}

void MessageBus::Deliver(const std::type_info& type, const MessageBase& message)
{
    if (const auto found = _channels.find(&type); found != _channels.end())
        found->second(message);
}

std::unique_ptr<IMessageBus> MakeMessageBus() { return std::make_unique<MessageBus>(); }

}
