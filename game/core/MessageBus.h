#pragma once

#include "core/Services.h"
#include "model/core/Message.h"

#include <concepts>
#include <functional>
#include <memory>
#include <typeinfo>
#include <unordered_map>

namespace core {

// How services and scene objects tell each other what happened: at once, to the subscribers of exactly the
// type that is named when publishing, in the order of their subscription. A family of messages that travels
// as its base says so in the base: `using Channel = ShowPopupMessage;`.
//
// A subscriber that fails is logged and passed over. One that uses an empty reference ends the delivery, and
// the publisher gets the NullReference. One that is ended during a delivery is not called any more; one added
// during a delivery is called from the next on.
class MessageBus final : public IService {
public:
    // The handler takes a const M&, and so does the filter, if any: false keeps the message from the handler.
    template <std::derived_from<MessageBase> M, std::invocable<const M&> H, class F = std::nullptr_t>
    [[nodiscard]] engine::Subscription Subscribe(H handler, F filter = {})
    {
        static_assert(std::same_as<typename ChannelOf<M>::Type, M>, "its messages travel as their base");
        Filter accepts;
        if constexpr (std::predicate<F, const M&>)
            accepts = [filter](const MessageBase& message) { return filter(static_cast<const M&>(message)); };
        return Add(
            typeid(M),
            [handler](const MessageBase& message) mutable { handler(static_cast<const M&>(message)); },
            std::move(accepts));
    }

    template <std::derived_from<MessageBase> M>
    void Publish(const M& message)
    {
        Deliver(typeid(typename ChannelOf<M>::Type), message);
    }
    void Publish(const WaitingMessage& message) { Deliver(message.Type, *message.Content); }

private:
    using Handler = std::function<void(const MessageBase&)>;
    using Filter = std::function<bool(const MessageBase&)>;

    engine::Subscription Add(const std::type_info& type, Handler handler, Filter accepts);
    void Deliver(const std::type_info& type, const MessageBase& message);

    std::unordered_map<const std::type_info*, engine::Event<const MessageBase&>> _channels;
};

using IMessageBus = MessageBus; // Services ask for the bus by this name.

std::unique_ptr<IMessageBus> MakeMessageBus();

}
