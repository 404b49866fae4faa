/*
 * Joins the bodies of several prepared requests into one list and deals the list of replies out
 * again. Position is the only link between a call and its reply, so _calls must keep its order and
 * content from PrepareMessage until HandleResult.
 */
#include "net/rpc/MultiAsyncCall.h"

#include "core/Logger.h"

#include <limits>
#include <random>

namespace net {
namespace {

using core::Logger;
using core::LogLevel;
using Bodies = std::vector<std::string>;

// The envelope is a copy, so the caller's stays without the id. Parameters [5] become
// ["msg_42",5], and the finished JSON goes as a text into a list of one.
std::string BodyWithId(WebMessagePostData envelope, const std::string& id)
{
    envelope.params.insert(envelope.params.begin(), JsonOf(id));
    return engine::ToJson(Bodies{engine::ToJson(envelope)});
}

}

uint32_t MultiAsyncCall::GetNextCallId()
{
    static uint32_t lastCallId = 0;
    // Starts at random on the first use and again once the largest id has been given out, since
    // counting on would wrap to 0. A start of 41 gives 42, then 43.
    if (lastCallId == 0 || lastCallId == std::numeric_limits<uint32_t>::max()) {
        std::random_device random;
        lastCallId = std::uniform_int_distribution<uint32_t>(1, 2'147'473'646)(random);
    }
    return ++lastCallId;
}

void MultiAsyncCall::PrepareMessage(WebMessage& message) const
{
    message.url = _url;
    Bodies bodies;
    for (const Entry& entry : _calls) {
        bodies.push_back(entry.Message->postData);
        // One call that hides its parameters hides those of the whole message, and this must be
        // settled before LoggedData is used below.
        if (entry.Message->Logged == Logged::WithoutParameters)
            message.Logged = Logged::WithoutParameters;
    }
    // A request of plain JSON-RPC has no envelope that could take the id.
    if (_calls.size() == 1 && !_calls[0].Message->currentPostData.method.empty()) {
        const std::string id = std::to_string(GetNextCallId());
        message.currentPostData = _calls[0].Message->currentPostData;
        // Both bodies carry the same number and differ only in the prefix, as msg_42 and r_msg_42.
        message.postData = BodyWithId(message.currentPostData, BASIC_MESSAGE_ID_PREFIX + id);
        message.repeatedData = BodyWithId(message.currentPostData, RETRY_MESSAGE_ID_PREFIX + id);
        return;
    }
    for (const Entry& entry : _calls)
        Logger::Log("[RPC:b]" + entry.Message->LoggedData(), LogLevel::Log);
    message.postData = engine::ToJson(bodies);
    Logger::Log("[Resend:b]Resend logic cannot be used for this message because it contains multiple calls: "
            + message.LoggedData(),
        LogLevel::Warning);
}

void MultiAsyncCall::HandleResult(const WebMessage& message)
{
    std::optional<Bodies> replies;
    try {
        engine::ReadJson(message.result, replies);
        // Fewer replies than calls are accepted: with three calls and two replies, the third call
        // hears nothing.
        if (!replies || replies->size() > _calls.size())
            throw engine::JsonError("the reply is no list with a text for each call");
    } catch (const engine::JsonError& error) {
        Logger::Log(engine::DescribeCurrentException() + "\r\nText: " + message.result, LogLevel::Error);
        OnError({error.what()});
        return;
    }
    // Each call gets the combined message with only the result exchanged, so its other fields are
    // not those of the call's own request.
    WebMessage part = message;
    for (size_t i = 0; i < replies->size(); ++i) {
        part.result = (*replies)[i];
        _calls[i].Call->HandleResult(part);
    }
}

}
