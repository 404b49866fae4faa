#pragma once

#include "core/Services.h"
#include "engine/base/Ref.h"
#include "net/WebMessage.h"

namespace net {

struct WebRequest;

// Posts messages and keeps the finished ones until they are fetched. Tells the game when the server is slow,
// and keeps the server's session. The scene component HttpMessageQueue.
class IWebMessageQueue : public core::IService {
public:
    virtual void Init() = 0; // once the services can be reached
    virtual void Send(const engine::Ref<WebMessage>& message) = 0; // if it has a body
    virtual bool HasNewMessages() const = 0;
    virtual engine::Ref<WebMessage> Receive() = 0; // the one that finished first
    virtual void Reset() = 0; // gives the finished ones all their tries again
    virtual engine::Ref<WebRequest> MakeRequest(const WebMessage& message) = 0; // with the cookies; not sent

    bool DebugSession = false; // for the server's debugger
    std::string SessionId;
    bool SessionInAddress = false; // beside the cookie, for servers that read only the address
};

}
