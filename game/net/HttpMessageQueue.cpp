#include "net/HttpMessageQueue.h"

#include "core/Initializer.h"
#include "core/MessageBus.h"
#include "core/TerminateGameMessage.h"
#include "engine/base/Bytes.h"
#include "engine/base/Clock.h"
#include "engine/scene/Component.h"
#include "net/HttpTransport.h"
#include "net/ServerMessages.h"
#include "net/ZeJsonCall.h"

#include <deque>

namespace net {
namespace {

using core::TerminateError;
using core::TerminateGameMessage;

constexpr double kSlow = 5; // seconds
constexpr double kFirstTimeOut = 30;
constexpr double kNextTimeOut = 10;
constexpr double kMaxWait = 100;
constexpr const char* kSessionCookie = "PHPSESSID";
constexpr const char* kDebuggerCookie = "XDEBUG_SESSION";

class HttpMessageQueue final : public engine::Component, public IWebMessageQueue {
public:
    static const engine::Table kTable;

    void Init() override
    {
        const auto services = core::ServiceLocator::Instance();
        _messageBus = services->GetService<core::IMessageBus>();
        _transport = services->GetService<IHttpTransport>();
        _deInitialize =
            _messageBus->Subscribe<core::DeInitializeApplicationMessage>([this](auto&) { OnDeInitialize(); });
    }

    void Send(const engine::Ref<WebMessage>& message) override
    {
        if (message && !message->postData.empty())
            StartRoutine(Exchange(message));
    }
    bool HasNewMessages() const override { return !_finished.empty(); }

    engine::Ref<WebMessage> Receive() override
    {
        const engine::Ref<WebMessage> message = _finished.front();
        _finished.pop_front();
        return message;
    }

    void Reset() override
    {
        for (const engine::Ref<WebMessage>& message : _finished)
            message->tries = 1;
    }

    engine::Ref<WebRequest> MakeRequest(const WebMessage& message) override
    {
        const auto request = engine::MakeRef<WebRequest>();
        request->url = message.url;
        if (SessionInAddress && !_sessionId.empty())
            request->url += "?" + std::string(kSessionCookie) + "=" + _sessionId;
        request->bytes = message.postData;
        request->RequestHeaders = message.headers;
        request->RequestHeaders["Content-Type"] = "application/json";
        request->RequestHeaders["Accept-Encoding"] = "gzip";
        if (DebugSession && !_cookies.empty())
            _cookies[kDebuggerCookie] = SessionId;
        std::string cookies;
        for (const auto& [name, value] : _cookies)
            cookies += name + "=" + value + "; ";
        if (!cookies.empty())
            request->RequestHeaders["Cookie"] = cookies;
        return request;
    }

    void Update(float) override
    {
        if (_transport)
            _transport->Update();
    }

private:
    engine::Routine Exchange(engine::Ref<WebMessage> message)
    {
        const engine::Ref<WebRequest> request = MakeRequest(*message);
        Tell(CallStep::Sent, *message);
        _transport->Send(request);
        const double start = engine::Clock::Current().Seconds();
        double timeOut = kFirstTimeOut;
        bool isSlow = false;
        while (!request->isDone) {
            const double waited = engine::Clock::Current().Seconds() - start;
            if (!isSlow && waited > kSlow) {
                isSlow = true;
                _messageBus->Publish(WaitingForServerCommunicationMessage{this, true});
            }
            if (waited > timeOut) {
                timeOut += kNextTimeOut;
                _messageBus->Publish(ServerTimeOutMessage{this, false});
            }
            if (timeOut >= kMaxWait) {
                _messageBus->Publish(TerminateGameMessage{this, TerminateError::ForceRestart});
                _messageBus->Publish(WaitingForServerCommunicationMessage{this, false});
                co_return;
            }
            co_await engine::NextFrame();
        }
        Finish(message, *request);
    }

    void Finish(const engine::Ref<WebMessage>& message, WebRequest& request)
    {
        _messageBus->Publish(WaitingForServerCommunicationMessage{this, false});
        message->error = request.Error;
        const WebStatus failure = request.IsExplained ? WebStatus::ProtocolError : WebStatus::RequestCanceled;
        message->status = request.Error.empty() ? WebStatus::Success : failure;
        if (message->status == WebStatus::Success) {
            _messageBus->Publish(ServerTimeOutMessage{this, true});
            KeepCookies(request);
            std::optional<std::string> unpacked = engine::Gunzip(request.Result);
            message->result = std::move(unpacked ? *unpacked : request.Result);
        }
        _finished.push_back(message);
    }

    // Of each header the first part alone: what follows says how long and for whom the cookie is.
    void KeepCookies(const WebRequest& request)
    {
        for (const auto& [header, value] : request.ResponseHeaders) {
            const std::string cookie = value.substr(0, value.find(';'));
            const size_t equals = cookie.find('=');
            if (header != "set-cookie" || equals == std::string::npos || equals == 0)
                continue;
            const std::string name = cookie.substr(0, equals);
            _cookies[name] = cookie.substr(equals + 1);
            if (name == kSessionCookie)
                _sessionId = _cookies[name];
        }
    }

    void OnDeInitialize()
    {
        StopAllRoutines();
        _finished.clear();
        _sessionId.clear();
    }

    core::Service<core::IMessageBus> _messageBus;
    core::Service<IHttpTransport> _transport;
    std::deque<engine::Ref<WebMessage>> _finished;
    engine::OrderedMap<std::string, std::string> _cookies;
    std::string _sessionId;
    engine::Subscription _deInitialize;
};

const engine::Table HttpMessageQueue::kTable =
    engine::Describe<HttpMessageQueue, engine::Component>("HttpMessageQueue");

}
}
