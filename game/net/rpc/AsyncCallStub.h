#pragma once

#include "engine/base/Event.h"
#include "model/net/WebError.h"

#include <functional>
#include <mutex>

namespace net {

// Stands in for a call: it sends nothing, and its owner fires the result or the error. Any thread may use it,
// and it must outlive its subscriptions.
template <class T>
class AsyncCallStub {
public:
    [[nodiscard]] engine::Subscription OnComplete(std::function<void(const T&)> handler)
    {
        return Add(_onComplete, std::move(handler));
    }
    [[nodiscard]] engine::Subscription OnError(std::function<void(const WebError&)> handler)
    {
        return Add(_onError, std::move(handler));
    }

    void FireResult(const T& result)
    {
        const std::lock_guard lock(_mutex);
        _onComplete(result);
    }
    void FireError(const WebError& error)
    {
        const std::lock_guard lock(_mutex);
        _onError(error);
    }

private:
    template <class Event, class Handler>
    engine::Subscription Add(Event& event, Handler handler)
    {
        const std::lock_guard lock(_mutex);
        const auto subscription = std::make_shared<engine::Subscription>(event.Subscribe(std::move(handler)));
        return engine::Subscription([this, subscription] {
            const std::lock_guard ending(_mutex);
            subscription->End();
        });
    }

    std::recursive_mutex _mutex; // A handler may subscribe too.
    engine::Event<const T&> _onComplete;
    engine::Event<const WebError&> _onError;
};

}
