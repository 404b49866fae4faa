#pragma once

#include "core/Services.h"

#include <concepts>
#include <functional>
#include <memory>
#include <typeinfo>
#include <unordered_map>

namespace core {

// Base of all messages. A message is a plain struct built in braces, its sender first:
//     struct StaminaDecreasedMessage : core::MessageBase { core::MongoId PlayerId; };
//     _bus->Publish(StaminaDecreasedMessage{this, id});
struct MessageBase {
    template <class T>
    MessageBase(const T* sender)
        : Sender(IdentityOf(sender))
    {
        if (!sender)
            throw engine::ArgumentError("sender");
    }

    const void* Sender; // only to be compared

    template <class T>
    bool IsFrom(const T& object) const
    {
        return Sender == IdentityOf(&object);
    }

private:
    // One object has several addresses, one for each of its interfaces.
    template <class T>
    static const void* IdentityOf(const T* object)
    {
        if constexpr (std::is_polymorphic_v<T>)
            return dynamic_cast<const void*>(object);
        else
            return object;
    }
};

template <class T>
struct GenericMessage : MessageBase {
    T Content{};
};

template <class M>
struct ChannelOf {
    using Type = M;
};
template <class M>
requires requires { typename M::Channel; }
struct ChannelOf<M> {
    using Type = typename M::Channel;
};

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

private:
    using Handler = std::function<void(const MessageBase&)>;
    using Filter = std::function<bool(const MessageBase&)>;
    struct Channel;

    engine::Subscription Add(const std::type_info& type, Handler handler, Filter accepts);
    void Deliver(const std::type_info& type, const MessageBase& message);

    std::unordered_map<const std::type_info*, std::shared_ptr<Channel>> _channels;
};

using IMessageBus = MessageBus; // what services ask for

std::unique_ptr<IMessageBus> MakeMessageBus();

}
