#pragma once

#include "core/Services.h"
#include "engine/base/Event.h"
#include "engine/base/Ref.h"
#include "net/WebMessage.h"

#include <cstdint>
#include <string>
#include <vector>

namespace net {

// Packs the prepared requests of several calls into one, for a server that takes a list of them. The game's
// own server does not. This and its calls must live until the reply has come.
//     combined.AddCall(service.getUser, service.getUser.Prepare());
//     const auto message = remoting->CreateMessage();
//     combined.PrepareMessage(*message);
//     remoting->QueueMessage(combined, message);
class MultiAsyncCall final : public IAsyncCall {
public:
    static constexpr const char* BASIC_MESSAGE_ID_PREFIX = "msg_";
    static constexpr const char* RETRY_MESSAGE_ID_PREFIX = "r_msg_";

    explicit MultiAsyncCall(std::string url)
        : _url(std::move(url))
    {
    }

    // It tells of a reply that is no list of texts or has too many. The calls then hear nothing.
    engine::Event<const WebError&> OnError;

    void AddCall(IAsyncCall& call, const engine::Ref<WebMessage>& message)
    {
        _calls.push_back({call, message});
    }
    // A request of one call gets an id as its first parameter, by which the server knows a repeat.
    void PrepareMessage(WebMessage& message) const;

    void HandleResult(const WebMessage& message) override;
    void HandleTimeout(const WebMessage&) override { } // The calls hear nothing of a failure.

    static uint32_t GetNextCallId(); // The ids begin at a random number above 1.

private:
    struct Entry {
        core::Service<IAsyncCall> Call;
        engine::Ref<WebMessage> Message;
    };

    std::string _url;
    std::vector<Entry> _calls;
};

}
