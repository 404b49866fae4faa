#pragma once

#include "core/MessageBus.h"
#include "core/Services.h"
#include "net/HttpMessageQueue.h"

#include <memory>

namespace net {

// The road to the game server: numbers the requests, repeats those that fail and hands each reply to the call
// that waits for it, one a frame.
class IRemoteServices : public core::IService {
public:
    virtual engine::Ref<WebMessage> CreateMessage() = 0;
    virtual void QueueMessage(IAsyncCall& call, const engine::Ref<WebMessage>& message) = 0;
    virtual void ResetQueueTries() = 0; // the player tries again: sends what failed once more
    // Returns a request of this session for a path below the endpoint. It is no call: the caller sends it.
    virtual engine::Ref<WebRequest> MakeRequest(const std::string& path, std::string body) = 0;

    std::string Endpoint; // the server's address
};

std::unique_ptr<IRemoteServices> MakeRemoteServices(
    core::Service<IWebMessageQueue>, core::Service<core::IMessageBus>);

}
