/*
 * Speaks to the relay through web requests and waits for at most two at a time: one for the queue
 * of operations, in their order, and one that listens for news. Requests start and replies are
 * taken in Update, so it must be called again and again. Listening begins when the reply to the
 * opening request has made the phase Open; a failed or late reply closes the link and drops its
 * queue. Links are numbered, so that replies for an earlier one do not disturb the present one.
 */
#include "online/RelayLink.h"

#include "engine/base/Clock.h"
#include "engine/base/Json.h"
#include "net/HttpTransport.h"
#include "net/RemoteServices.h"

#include <fmt/format.h>

#include <algorithm>
#include <utility>

namespace online {
namespace {

constexpr double kPatience = 5; // seconds

double Now() { return engine::Clock::Current().Seconds(); }

bool IsComplete(const RelayNews& news)
{
    const bool needsRoom = news.Kind >= NewsKind::CreatedRoom && news.Kind <= NewsKind::RoomChanged;
    return (!needsRoom || news.Room) && (news.Kind != NewsKind::Event || news.Event);
}

// What cannot be read has no status.
RelayReply ReadReply(const std::string& text)
{
    try {
        const auto reply = engine::FromJson<RelayReply>(text);
        // One incomplete piece of news makes the whole reply count as unreadable, so that nobody
        // further on meets a missing room or event.
        return std::ranges::all_of(reply.News, IsComplete) ? reply : RelayReply();
    } catch (const engine::JsonError&) {
        return {};
    }
}

}

RelayLink::RelayLink(core::Service<net::IHttpTransport> transport, core::Service<net::IRemoteServices> remote)
    : _transport(transport)
    , _remote(remote)
{
}

void RelayLink::Open(RelayRequest connect)
{
    // The queue is kept, so a Disconnect of the link before still goes out ahead of this.
    ++_link;
    _phase = Phase::Opening;
    _listening = {};
    Send(std::move(connect));
}

void RelayLink::Send(RelayRequest request)
{
    if (_phase == Phase::Closed)
        return;
    request.Link = _link;
    std::string body = engine::ToJson(request);
    // However often the opponent makes this side repeat itself, its new events must not have to queue up.
    const bool isWaitingAlready = request.Operation == RelayOperation::RaiseEvent
        && std::ranges::find(_operations, body, &Operation::Body) != _operations.end();
    // The operation under way is still in the queue, and counts as waiting too.
    if (!isWaitingAlready)
        _operations.push_back({_link, request.Operation, std::move(body)});
}

void RelayLink::Close()
{
    // This must come before the phase changes, because Send refuses once it is Closed.
    Send({.Operation = RelayOperation::Disconnect});
    _phase = Phase::Closed;
    _listening = {};
}

RelayLink::Arrivals RelayLink::Update()
{
    Arrivals arrivals;
    if (_sending.Request || _listening.Request)
        _transport->Update(); // What has come during a long frame is not late.
    if (const std::optional<RelayReply> reply = Finish(_listening))
        Take(*reply, arrivals);
    if (const std::optional<RelayReply> reply = Finish(_sending)) {
        const int link = _operations.front().Link;
        const bool isReport = _operations.front().Kind == RelayOperation::Report;
        _operations.pop_front();
        _roundTrip = Now() - _sending.SentAt;
        if (link == _link && _phase != Phase::Closed) {
            arrivals.IsReportAnswered = isReport && reply->Status == RelayStatus::Ok;
            Take(*reply, arrivals);
        } else if (reply->Status != RelayStatus::Ok) {
            // A failure of an old link ends nothing but its own leftovers: if 1 fails while 2 is
            // open, the operations of 1 go and those of 2 stay.
            Drop(link);
        }
    }
    if (StartRequests())
        _transport->Update(); // They leave in this frame.
    return arrivals;
}

bool RelayLink::StartRequests()
{
    const int before = _requests;
    if (!_sending.Request && !_operations.empty())
        _sending = Start(_operations.front().Body);
    if (!_listening.Request && _phase == Phase::Open)
        _listening = Start(engine::ToJson(RelayRequest{.Operation = RelayOperation::Listen, .Link = _link}));
    return _requests != before;
}

RelayLink::Exchange RelayLink::Start(std::string body)
{
    ++_requests;
    _bytesSent += body.size();
    const engine::Ref<net::WebRequest> request = _remote->MakeRequest("relay", std::move(body));
    request->RequestHeaders["Accept-Encoding"] = "identity"; // The replies are too small to be packed.
    _transport->Send(request);
    return {request, Now()};
}

// Returns nothing until the exchange has ended. One that has failed or is late gives a reply without a
// status.
std::optional<RelayReply> RelayLink::Finish(Exchange& exchange)
{
    if (!exchange.Request || (!exchange.Request->isDone && Now() - exchange.SentAt <= kPatience))
        return {};
    // Emptying the exchange lets StartRequests begin the next one, and gives up a request that is
    // late.
    const engine::Ref<net::WebRequest> request = std::exchange(exchange.Request, nullptr);
    if (!request->isDone || !request->Error.empty())
        return RelayReply();
    _bytesReceived += request->Result.size();
    const RelayReply reply = ReadReply(request->Result);
    _rejected += reply.Status == RelayStatus::None;
    return reply;
}

void RelayLink::Take(const RelayReply& reply, Arrivals& arrivals)
{
    if (reply.Status == RelayStatus::Ok) {
        _phase = Phase::Open;
        _areOthersAbout = reply.AreOthersAbout;
        arrivals.News.insert(arrivals.News.end(), reply.News.begin(), reply.News.end());
        return;
    }
    // The phase still tells whether the connection ever stood, so it is read before it is set to
    // Closed.
    if (_phase == Phase::Opening)
        arrivals.Loss = DisconnectCause::ExceptionOnConnect;
    else if (reply.Status == RelayStatus::UnknownPeer)
        arrivals.Loss = DisconnectCause::ServerTimeout;
    else
        arrivals.Loss = DisconnectCause::ClientTimeout;
    arrivals.IsServerFull = reply.Status == RelayStatus::TooManyUsers;
    _phase = Phase::Closed;
    _listening = {};
    Drop(_link);
}

void RelayLink::Drop(int link)
{
    // The request under way belongs to the front operation. If that goes, its reply must not be
    // waited for, or Update would take it for the answer to the next one.
    if (!_operations.empty() && _operations.front().Link == link)
        _sending = {};
    std::erase_if(_operations, [&](const Operation& operation) { return operation.Link == link; });
}

std::string RelayLink::Traffic() const
{
    return fmt::format(" {} requests, {} bytes sent, {} bytes received, last round trip {:.0f} ms", _requests,
        _bytesSent, _bytesReceived, 1000 * _roundTrip);
}

}
