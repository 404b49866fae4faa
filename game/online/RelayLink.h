#pragma once

#include "core/Services.h"
#include "engine/base/Ref.h"
#include "online/RelayClient.h"

#include <deque>
#include <optional>
#include <string>
#include <vector>

namespace net {
struct WebRequest;
}

namespace online {

// The relay client's road to the server: operations go one after the other, while one request waits for news.
// It repeats nothing. A request that fails ends the link.
class RelayLink {
public:
    // What has come since the last look.
    struct Arrivals {
        std::vector<RelayNews> News;
        bool IsReportAnswered = false;
        std::optional<DisconnectCause> Loss; // The link has ended after these news.
        bool IsServerFull = false; // That is why it could not be opened.
    };

    RelayLink(core::Service<net::IHttpTransport> transport, core::Service<net::IRemoteServices> remote);

    void Open(RelayRequest connect); // after all that an earlier link still has to send
    void Send(RelayRequest request);
    void Close(); // What waits is still sent, but nothing more is heard of it.
    Arrivals Update(); // once a frame

    bool IsSending() const { return !_operations.empty(); }
    bool AreOthersAbout() const { return _areOthersAbout; }
    int RejectedReplies() const { return _rejected; }
    std::string Traffic() const;

private:
    struct Operation {
        int Link;
        RelayOperation Kind;
        std::string Body;
    };
    struct Exchange {
        engine::Ref<net::WebRequest> Request; // empty when none is under way
        double SentAt = 0;
    };
    enum class Phase { Closed, Opening, Open };

    bool StartRequests();
    Exchange Start(std::string body);
    std::optional<RelayReply> Finish(Exchange& exchange);
    void Take(const RelayReply& reply, Arrivals& arrivals);
    void Drop(int link);

    core::Service<net::IHttpTransport> _transport;
    core::Service<net::IRemoteServices> _remote;
    Phase _phase = Phase::Closed;
    int _link = 0;
    std::deque<Operation> _operations; // The first may be under way.
    Exchange _sending, _listening;
    bool _areOthersAbout = false;
    int _requests = 0, _rejected = 0;
    size_t _bytesSent = 0, _bytesReceived = 0;
    double _roundTrip = 0; // seconds, of the last operation
};

}
