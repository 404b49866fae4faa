#pragma once

#include "core/Services.h"
#include "model/core/Message.h"

#include <atomic>
#include <concepts>
#include <exception>
#include <functional>
#include <future>
#include <memory>
#include <mutex>
#include <string>
#include <typeinfo>
#include <unordered_map>
#include <vector>

namespace core {

// A handler that is an object of its own. The bus can hold it weakly.
template <class T>
class ISubscriber {
public:
    virtual ~ISubscriber() = default;
    virtual void Invoke(const T& message) = 0;
    void operator()(const T& message) { Invoke(message); }
};

// One handler with its filter, as the bus and its proxies see it.
class IMessageSubscription {
public:
    virtual ~IMessageSubscription() = default;
    virtual bool ShouldAttemptDelivery(const MessageBase& message) = 0;
    virtual void Deliver(const MessageBase& message) = 0;
    virtual std::string GetSubscribersType() const = 0;
};

// Stands between the bus and the subscriptions that were made with it, and decides whether a handler gets the
// message. It hands on only the message that it was given, which lives only during the call.
class IMessageProxy {
public:
    virtual ~IMessageProxy() = default;
    virtual void Deliver(const MessageBase& message, IMessageSubscription& subscription) = 0;
};

// Hands each message to its handler at once.
class DefaultMessageProxy final : public IMessageProxy {
public:
    static const std::shared_ptr<IMessageProxy>& Instance();
    void Deliver(const MessageBase& message, IMessageSubscription& subscription) override;
};

struct MessengerSubscriptionException : engine::Error {
    static constexpr const char* ERROR_TEXT = "Unable to add subscription for {0} : {1}";
    MessengerSubscriptionException(
        const std::type_info& messageType, const std::string& reason, std::exception_ptr innerException = {});

    std::exception_ptr InnerException;
};

// What a subscription holds: a callable itself, or a weak reference to one that somebody else owns. Lock
// returns null when there is nothing to call, as in an empty std::function.
template <class T>
struct Held {
    T Callable;
    T* Lock()
    {
        if constexpr (!std::is_empty_v<T> && std::is_constructible_v<bool, T&>)
            return Callable ? &Callable : nullptr;
        return &Callable;
    }
    static const std::type_info& Type() { return typeid(T); }
};
template <class T>
struct Held<std::weak_ptr<T>> {
    std::weak_ptr<T> Callable;
    std::shared_ptr<T> Lock() { return Callable.lock(); }
    static const std::type_info& Type() { return typeid(T); }
};

struct AcceptsAll {
    bool operator()(const MessageBase&) const { return true; }
};

template <class M, class H, class F>
class MessageSubscription final : public IMessageSubscription {
public:
    MessageSubscription(H handler, F filter)
        : _handler{std::move(handler)}
        , _filter{std::move(filter)}
    {
        if (!_handler.Lock())
            throw engine::ArgumentError("deliveryAction");
        if (!_filter.Lock())
            throw engine::ArgumentError("messageFilter");
    }

    bool ShouldAttemptDelivery(const MessageBase& message) override
    {
        const auto filter = _filter.Lock();
        return filter && _handler.Lock() && (*filter)(static_cast<const M&>(message));
    }
    void Deliver(const MessageBase& message) override
    {
        if (const auto handler = _handler.Lock())
            (*handler)(static_cast<const M&>(message));
    }
    std::string GetSubscribersType() const override { return engine::TypeName(Held<H>::Type()); }

private:
    Held<H> _handler;
    Held<F> _filter;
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
    // The handler takes a const M&, and so does the filter: false keeps the message from the handler. Either
    // may be a std::weak_ptr to a callable object; once that is gone, the handler is not called any more.
    template <std::derived_from<MessageBase> M, class H, class F = AcceptsAll>
    [[nodiscard]] engine::Subscription Subscribe(H handler, F filter = {},
        const std::shared_ptr<IMessageProxy>& proxy = DefaultMessageProxy::Instance())
    {
        static_assert(std::same_as<typename ChannelOf<M>::Type, M>, "its messages travel as their base");
        return Add(typeid(M),
            std::make_unique<MessageSubscription<M, H, F>>(std::move(handler), std::move(filter)), proxy);
    }

    template <std::derived_from<MessageBase> M>
    void Publish(const M& message)
    {
        Deliver(typeid(typename ChannelOf<M>::Type), message);
    }
    void Publish(const WaitingMessage& message) { Deliver(message.Type, *message.Content); }

    // Publishes a copy of the message on a thread of its own, on which the handlers run, and then the
    // callback. That gets what Publish would have thrown, or null. The bus waits for these threads when it is
    // destroyed.
    using AsyncCallback = std::function<void(std::exception_ptr)>;
    template <std::derived_from<MessageBase> M>
    void PublishAsync(const M& message, AsyncCallback callback = {})
    {
        PublishAsync(WaitingMessage(message), std::move(callback));
    }
    void PublishAsync(const WaitingMessage& message, AsyncCallback callback = {});

    // Returns a line for each type that has ever had a subscriber, followed by a line for each handler.
    std::string GetSubscrtiptionLog() const;

private:
    struct SubscriptionItem {
        std::unique_ptr<IMessageSubscription> Subscription;
        std::shared_ptr<IMessageProxy> Proxy;
        std::atomic<bool> HasEnded = false;
    };
    using Items = std::vector<std::shared_ptr<SubscriptionItem>>;

    // Outlives the bus while a token does.
    struct Subscriptions {
        std::mutex Padlock;
        std::unordered_map<const std::type_info*, Items> Channels;
    };

    engine::Subscription Add(const std::type_info& type, std::unique_ptr<IMessageSubscription> subscription,
        const std::shared_ptr<IMessageProxy>& proxy);
    void Deliver(const std::type_info& type, const MessageBase& message);

    std::shared_ptr<Subscriptions> _subscriptions = std::make_shared<Subscriptions>();
    std::mutex _deliveriesPadlock;
    std::vector<std::future<void>> _deliveries; // those that PublishAsync has begun
};

using IMessageBus = MessageBus; // Services ask for the bus by this name.

std::unique_ptr<IMessageBus> MakeMessageBus();

}
