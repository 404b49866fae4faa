#include "net/ZeJsonCall.h"

#include "core/ExceptionExtensions.h"
#include "core/Localization.h"
#include "core/Logger.h"
#include "core/TerminateGameMessage.h"
#include "engine/base/Log.h"
#include "engine/text/TextBlock.h"
#include "feedback/popups/PopupMessages.h"
#include "net/ServerAddress.h"
#include "net/ServerMessages.h"

namespace net {
namespace {

using core::TerminateError;
using core::TerminateGameMessage;

constexpr size_t kMaxShown = 2000; // bytes of a server's error text in a popup

// As the popup may show it: indented, not endless, and without markup.
std::string Readable(const engine::JsonValue& exception)
{
    engine::OrderedMap<std::string, engine::JsonText> members;
    engine::ReadJson(exception, members);
    std::string text = engine::ToJson(members, engine::JsonStyle::Indented);
    if (text.size() > kMaxShown)
        text = text.substr(0, kMaxShown) + "...";
    return engine::WithoutMarkup(text);
}

}

void ReadReply(const std::function<void()>& read)
{
    try {
        read();
    } catch (const engine::JsonError& error) {
        if (ServerAddress::IsAnothers())
            throw OtherVersion(error.what());
        throw;
    }
}

void Tell(CallStep step, const WebMessage& message)
{
    engine::Guard([&] { OnCallStep()(step, message); });
}

engine::Event<CallStep, const WebMessage&>& OnCallStep()
{
    static engine::Event<CallStep, const WebMessage&> event;
    return event;
}

engine::Ref<WebMessage> JsonCall::PrepareMessage(std::vector<engine::JsonText> parameters) const
{
    const engine::Ref<WebMessage> message = _service->RemoteServices->CreateMessage();
    message->Logged = _logged;
    message->currentPostData = {_service->Name, _method, std::move(parameters), message->requestId};
    message->postData = engine::ToJson(message->currentPostData);
    return message;
}

int JsonCall::Post(const engine::Ref<WebMessage>& message)
{
    Tell(CallStep::RequestCreated, *message);
    _service->RemoteServices->QueueMessage(*this, message);
    return message->requestId;
}

void JsonCall::HandleResult(const WebMessage& message)
{
    const int id = message.requestId;
    try {
        Tell(CallStep::Answered, message);
        core::Logger::ResetTime();
        Tell(CallStep::ParsingStarted, message);
        const engine::JsonDocument document(message.result);
        const engine::JsonValue reply = document.Root();
        Tell(CallStep::ParsingEnded, message);
        if (reply.IsNull()) {
            FireError(
                id, {"the response is empty, not deserializeable and/or wrong formatted:" + message.result});
            return;
        }
        if (reply.GetKind() != engine::JsonValue::Kind::Object)
            throw engine::JsonError("the reply is no object");
        const engine::JsonValue exception = reply["result"]["exception"];
        if (exception.GetKind() == engine::JsonValue::Kind::Object && !HandleException(exception))
            return;
        if (const engine::JsonValue error = reply["error"]) {
            WebError fault;
            engine::ReadJson(error, fault);
            FireError(id, fault);
            return;
        }
        FireResult(id, reply["result"]);
    } catch (const engine::NullReference&) {
        throw;
    } catch (const OtherVersion& error) {
        const WebError fault{core::GetFormatted(error)};
        _bus->Publish(TerminateGameMessage{this, TerminateError::OtherVersion, fault});
        FireError(id, fault); // The game ends for the first reason that is told.
    } catch (const std::exception& error) {
        FireError(id, {core::GetFormatted(error)});
    }
}

// Whether the reply is to be read all the same.
bool JsonCall::HandleException(const engine::JsonValue& exception)
{
    if (exception["forceRestart"].AsBool()) {
        const WebError fault{std::string(exception["message"].AsText())};
        _bus->Publish(TerminateGameMessage{this, TerminateError::CriticalCommunicationFault, fault});
        return false;
    }
    _bus->Publish(feedback::ShowErrorMessage(
        this, core::Loca::Get("error_main_global_error_text") + ":\n" + Readable(exception)));
    return true;
}

void JsonCall::FireError(int, const WebError& error)
{
    _bus->Publish(TerminateGameMessage{this, TerminateError::CriticalCommunicationFault, error});
    OnError(error);
}

void JsonCall::HandleTimeout(const WebMessage& message)
{
    _bus->Publish(ServerTimeOutMessage{this, false});
    const WebError error{.message = message.error, .code = static_cast<int>(message.status)};
    _bus->Publish(TerminateGameMessage{this, TerminateError::CriticalCommunicationTimeout, error});
}

}
