#include "net/WebMessageManager.h"

#include "core/Logger.h"
#include "net/ServerMessages.h"

namespace net {

using core::Logger;
using core::LogLevel;

WebMessageManager::WebMessageManager(
    core::Service<IWebMessageQueue> queue, core::Service<core::IMessageBus> bus)
    : _queue(queue)
    , _bus(bus)
{
    _queue->Init();
}

void WebMessageManager::QueueMessage(IAsyncCall& call, const engine::Ref<WebMessage>& message)
{
    message->status = WebStatus::Success;
    message->tries = 1;
    _calls[message->requestId] = call;
    _queue->Send(message);
}

void WebMessageManager::Update()
{
    if (_resendFailedMessages && !_failedMessages.empty()) {
        const engine::Ref<WebMessage> oldest = _failedMessages.front();
        _failedMessages.pop_front();
        _queue->Send(oldest);
    }
    if (!_queue->HasNewMessages())
        return;
    const engine::Ref<WebMessage> message = _queue->Receive();
    const auto waiting = _calls.find(message->requestId);
    if (waiting == _calls.end())
        return;
    const core::Service<IAsyncCall> call = waiting->second;
    if (message->status != WebStatus::Success) {
        HandleFailure(*call, message);
        return;
    }
    _calls.erase(waiting);
    if (_resendFailedMessages && _failedMessages.empty()) {
        Logger::Log("Connection reestablished: Last Message Status: Success", LogLevel::Warning);
        _resendFailedMessages = false;
        _bus->Publish(ServerTimeOutMessage{this, true});
    }
    call->HandleResult(*message);
}

// The call goes on waiting: the request may still be answered.
void WebMessageManager::HandleFailure(IAsyncCall& call, const engine::Ref<WebMessage>& message)
{
    if (!message->repeatedData.empty())
        message->postData = message->repeatedData;
    if (message->tries < MaxRetries) {
        ++message->tries;
        _queue->Send(message);
        return;
    }
    message->tries = 1;
    _failedMessages.push_back(message);
    call.HandleTimeout(*message);
    _bus->Publish(ServerTimeOutMessage{this, false});
    Logger::Log("WebException (" + engine::NameOf(message->status) + ") during calling "
            + message->LoggedData() + ": " + message->error,
        LogLevel::Warning);
}

void WebMessageManager::Reset()
{
    _queue->Reset();
    _resendFailedMessages = true;
    Logger::Log("Resetting messaging queue and resending " + std::to_string(_failedMessages.size())
            + " failed messages",
        LogLevel::Warning);
}

}
