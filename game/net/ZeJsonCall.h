#pragma once

#include "core/MessageBus.h"
#include "engine/base/Event.h"
#include "engine/base/Json.h"
#include "net/BaseService.h"

#include <functional>
#include <map>
#include <optional>
#include <string>
#include <vector>

namespace net {

// Another's server has sent what this game does not know: the two have different versions.
struct OtherVersion : engine::JsonError {
    using JsonError::JsonError;
};

// Runs the function, which reads what the server has sent and does nothing else. If the server is another's,
// a JsonError becomes an OtherVersion.
void ReadReply(const std::function<void()>& read);

// What all calls have in common, whatever they are answered with. A fault of the server or an unreadable
// reply ends the game; a request that failed for good lets the player try again.
class JsonCall : public IAsyncCall {
public:
    JsonCall(const JsonCall&) = delete;
    JsonCall& operator=(const JsonCall&) = delete;

    // The game is ending already. A request that only timed out is not told here.
    engine::Event<const WebError&> OnError;

    // Sends the request and returns its id. The reply arrives at OnComplete or OnError.
    template <class... Parameters>
    int Send(const Parameters&... parameters)
    {
        return Post(Prepare(parameters...));
    }

    // Returns the request without sending it, for a MultiAsyncCall.
    template <class... Parameters>
    engine::Ref<WebMessage> Prepare(const Parameters&... parameters) const
    {
        return PrepareMessage({JsonOf(parameters)...});
    }

    void HandleResult(const WebMessage& message) final;
    void HandleTimeout(const WebMessage& message) final;

protected:
    JsonCall(BaseService& service, std::string method, Logged logged)
        : _service(service)
        , _method(std::move(method))
        , _logged(logged)
    {
    }

    virtual void FireResult(int requestId, const engine::JsonValue& result) = 0;
    virtual void FireError(int requestId, const WebError& error);

private:
    engine::Ref<WebMessage> PrepareMessage(std::vector<engine::JsonText> parameters) const;
    int Post(const engine::Ref<WebMessage>& message);
    bool HandleException(const engine::JsonValue& exception);

    core::Service<BaseService> _service;
    std::string _method;
    Logged _logged;
    core::EnsuredService<core::IMessageBus> _bus;
};

// One method of a server service, by the type of its result.
template <class T>
class ZeJsonCall final : public JsonCall {
public:
    using Callback = std::function<void(const T&)>;
    using ErrorCallback = std::function<void(const WebError&)>;

    ZeJsonCall(BaseService& service, std::string method, Logged logged = Logged::WithParameters)
        : JsonCall(service, std::move(method), logged)
    {
    }

    engine::Event<const T&> OnComplete;

    // One request with handlers of its own, which hear of no other.
    template <class... Parameters>
    void Call(Callback callback, ErrorCallback errorCallback, const Parameters&... parameters)
    {
        _waiting[Send(parameters...)] = {std::move(callback), std::move(errorCallback)};
    }

private:
    struct Waiting {
        Callback callback;
        ErrorCallback errorCallback;
    };

    void FireResult(int requestId, const engine::JsonValue& json) override
    {
        T result{};
        if (json)
            ReadReply([&] { engine::ReadJson(json, result); });
        OnComplete(result);
        if (const Callback callback = Take(requestId).callback)
            callback(result);
    }

    void FireError(int requestId, const WebError& error) override
    {
        JsonCall::FireError(requestId, error);
        if (const ErrorCallback callback = Take(requestId).errorCallback)
            callback(error);
    }

    Waiting Take(int requestId)
    {
        const auto node = _waiting.extract(requestId);
        return node ? node.mapped() : Waiting();
    }

    std::map<int, Waiting> _waiting; // by request id
};

// What happens to the requests of this run, for developer pages.
enum class CallStep { RequestCreated, Sent, Answered, ParsingStarted, ParsingEnded };
engine::Event<CallStep, const WebMessage&>& OnCallStep();
void Tell(CallStep step, const WebMessage& message); // A listener that fails does not cost the call.

}
