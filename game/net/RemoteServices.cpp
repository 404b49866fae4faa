#include "net/RemoteServices.h"

#include "core/Config.h"
#include "core/Logger.h"
#include "core/Updater.h"
#include "engine/base/Bytes.h"
#include "engine/base/Table.h"
#include "engine/base/Text.h"
#include "net/WebMessageManager.h"

namespace net {
namespace {

using core::Logger;
using core::LogLevel;

bool IsOn(const core::IConfig& config, std::string_view path)
{
    return engine::EqualsIgnoringCase(config.GetValue(path).value_or(""), "true");
}

class RemoteServices final : public IRemoteServices, public core::IUpdatable, public core::IConfigurable {
public:
    RemoteServices(core::Service<IWebMessageQueue> queue, core::Service<core::IMessageBus> bus)
        : _webQueue(queue)
        , _queue(queue, bus)
    {
    }

    void Configure(const core::IConfig& config) override
    {
        Endpoint = config.GetValue("remote/endpoint").value_or("");
        _credentials = config.GetValue("remote/credentials").value_or("");
        const std::string maxRetries = config.GetValue("maxRetries").value_or("");
        if (!engine::ReadText(*engine::ValueTypeOf<int>(), maxRetries, &_queue.MaxRetries))
            throw engine::Error("the configuration's maxRetries is no number: " + maxRetries);
        _webQueue->DebugSession = IsOn(config, "debug/debugsession");
        _webQueue->SessionId = config.GetValue("debug/sessionid").value_or("");
        _webQueue->SessionInAddress = IsOn(config, "remote/sessioninaddress");
        Logger::Log(
            "[RPC:g]Endpoint set to " + Endpoint + " maxTimeouts: " + std::to_string(_queue.MaxRetries),
            LogLevel::Log);
    }

    void SetUpdater(core::Service<core::IUpdater> updater) override { updater->AddUpdatable(*this); }
    bool OnFixedUpdate(float) override { return true; }
    bool TimedUpdate(float) override
    {
        _queue.Update();
        return true;
    }

    engine::Ref<WebMessage> CreateMessage() override
    {
        const auto message = engine::MakeRef<WebMessage>();
        message->requestId = ++_lastRequestId;
        return message;
    }

    void QueueMessage(IAsyncCall& call, const engine::Ref<WebMessage>& message) override
    {
        Address(*message, Endpoint);
        Logger::Log("[Remoting:m]Message " + message->ToString() + " queued.", LogLevel::Log);
        Logger::Log("[RPC:b]" + message->LoggedData(), LogLevel::Log);
        _queue.QueueMessage(call, message);
    }

    void ResetQueueTries() override { _queue.Reset(); }

    engine::Ref<WebRequest> MakeRequest(const std::string& path, std::string body) override
    {
        WebMessage message{.postData = std::move(body)};
        Address(message, Endpoint + (Endpoint.ends_with('/') ? "" : "/") + path);
        return _webQueue->MakeRequest(message);
    }

private:
    void Address(WebMessage& message, const std::string& url) const
    {
        message.url = url;
        if (!_credentials.empty())
            message.headers["Authorization"] = "Basic " + engine::ToBase64(_credentials);
    }

    core::Service<IWebMessageQueue> _webQueue;
    WebMessageManager _queue;
    std::string _credentials;
    int _lastRequestId = 0;
};

}

std::unique_ptr<IRemoteServices> MakeRemoteServices(
    core::Service<IWebMessageQueue> queue, core::Service<core::IMessageBus> bus)
{
    return std::make_unique<RemoteServices>(queue, bus);
}

}
