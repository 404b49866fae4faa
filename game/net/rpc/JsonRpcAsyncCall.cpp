/*
 * Builds JSON-RPC 2.0 requests and turns each reply into one event, either the result or an error.
 * PrepareMessage only fills a message; Send queues it, and the reply comes back to HandleResult.
 */
#include "net/rpc/JsonRpcAsyncCall.h"

#include "core/Logger.h"
#include "engine/base/Table.h"

namespace net {

const engine::Table JsonRpcCall::kTable = engine::Describe<JsonRpcCall>("JsonRpcCall",
    {
        {"jsonrpc", &JsonRpcCall::jsonrpc},
        {"method", &JsonRpcCall::method},
        {"params", &JsonRpcCall::params},
        {"id", &JsonRpcCall::id},
    });

engine::Ref<WebMessage> JsonRpcCallBase::PrepareMessage(std::vector<engine::JsonText> parameters) const
{
    const engine::Ref<WebMessage> message = _service->RemoteServices->CreateMessage();
    message->url = _service->RemoteServices->Endpoint + _url;
    // The message must exist first, because its requestId becomes the id of the call.
    message->postData = engine::ToJson(
        JsonRpcCall{.method = Method, .params = std::move(parameters), .id = message->requestId});
    message->headers["X-JSON-RPC"] = Method;
    return message;
}

void JsonRpcCallBase::HandleResult(const WebMessage& message)
{
    core::Logger::Log("[Json]HandleResult: " + message.result, core::LogLevel::Log);
    std::optional<WebError> error;
    std::function<void()> complete;
    try {
        const auto reply = engine::FromJson<std::optional<JsonRpcResponse>>(message.result);
        error = reply ? reply->error : WebError{"the reply is empty"};
        // The result is parsed here but told to nobody yet, so a result of the wrong type still
        // ends in OnError.
        if (!error)
            complete = ReadResult(reply->result);
    } catch (const engine::JsonError& unreadable) {
        error = WebError{unreadable.what()};
    }
    // Listeners run outside the try block, so a JsonError thrown by one is not taken for an
    // unreadable reply.
    if (error)
        OnError(*error);
    else
        complete();
}

}
