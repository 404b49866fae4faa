#pragma once

#include "engine/base/Event.h"
#include "net/BaseService.h"

#include <string>
#include <vector>

namespace net {

// A request of JSON-RPC 2.0.
struct JsonRpcCall {
    std::string jsonrpc = "2.0";
    std::string method;
    std::vector<engine::JsonText> params;
    int id = 0;

    static const engine::Table kTable;
};

// What all JsonRpcAsyncCalls have in common, whatever they are answered with.
class JsonRpcCallBase : public IAsyncCall {
public:
    JsonRpcCallBase(const JsonRpcCallBase&) = delete;
    JsonRpcCallBase& operator=(const JsonRpcCallBase&) = delete;

    const std::string Method;
    // It tells of the server's error, of an unreadable reply and of a time-out. None of them ends the game.
    engine::Event<const WebError&> OnError;

    // Returns the request, ready to be queued or to be added to a MultiAsyncCall.
    engine::Ref<WebMessage> PrepareMessage(std::vector<engine::JsonText> parameters) const;

    template <class... Parameters>
    void Send(const Parameters&... parameters)
    {
        _service->RemoteServices->QueueMessage(*this, PrepareMessage({JsonOf(parameters)...}));
    }

    void HandleResult(const WebMessage& message) final;
    void HandleTimeout(const WebMessage& message) final { OnError({message.error}); }

protected:
    JsonRpcCallBase(BaseService& service, std::string url, std::string method)
        : Method(std::move(method))
        , _service(service)
        , _url(std::move(url))
    {
    }

    // Returns what tells the listeners of the result. Throws when the result is of another type.
    virtual std::function<void()> ReadResult(const engine::JsonText& result) = 0;

private:
    core::Service<BaseService> _service;
    std::string _url; // It follows the endpoint, until the queue puts the endpoint alone in its place.
};

// One method of a server that speaks plain JSON-RPC 2.0, which the game's own server does not.
template <class T>
class JsonRpcAsyncCall final : public JsonRpcCallBase {
public:
    JsonRpcAsyncCall(BaseService& service, std::string url, std::string method)
        : JsonRpcCallBase(service, std::move(url), std::move(method))
    {
    }

    engine::Event<const T&> OnComplete;

private:
    std::function<void()> ReadResult(const engine::JsonText& result) override
    {
        return
            [this, read = result.Text.empty() ? T() : engine::FromJson<T>(result.Text)] { OnComplete(read); };
    }
};

}
