#pragma once

#include "core/MessageBus.h"
#include "net/HttpMessageQueue.h"

#include <deque>
#include <unordered_map>

namespace net {

// Knows which call waits for which request. Repeats a failed one until its tries are spent, reports it then,
// and keeps it until the player tries again.
class WebMessageManager {
public:
    WebMessageManager(core::Service<IWebMessageQueue> queue, core::Service<core::IMessageBus> bus);

    int MaxRetries = 2; // posts, the first included

    void QueueMessage(IAsyncCall& call, const engine::Ref<WebMessage>& message);
    void Update(); // once a frame
    void Reset();

private:
    void HandleFailure(IAsyncCall& call, const engine::Ref<WebMessage>& message);

    core::Service<IWebMessageQueue> _queue;
    core::Service<core::IMessageBus> _bus;
    std::unordered_map<int, core::Service<IAsyncCall>> _calls; // by request id
    std::deque<engine::Ref<WebMessage>> _failedMessages;
    bool _resendFailedMessages = false; // from "Try Again" until the server answers
};

}
