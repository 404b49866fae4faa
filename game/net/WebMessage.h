#pragma once

#include "engine/base/OrderedMap.h"
#include "model/net/WebMessagePostData.h"

namespace net {

// How the last attempt of a request ended. ProtocolError: the server has said why it cannot answer.
NAMED_ENUM(WebStatus, Success = 0, RequestCanceled = 6, ProtocolError = 7)

enum class Logged { WithParameters, WithoutParameters };

// One request on its way to the server and back.
struct WebMessage {
    int requestId = 0; // counted from 1 in each run
    WebMessagePostData currentPostData;
    std::string postData; // the same as JSON: what is posted, byte for byte the same however often
    std::string repeatedData; // Only a MultiAsyncCall has this, which is posted from the second try on.
    std::string url;
    engine::OrderedMap<std::string, std::string> headers;
    net::Logged Logged = net::Logged::WithParameters; // Without: they carry a password

    int tries = 0;
    WebStatus status = WebStatus::Success;
    std::string result; // the reply
    std::string error; // of the transport

    std::string ToString() const { return "Url: " + url; }
    // The body as logs and developer pages may show it.
    std::string LoggedData() const;
};

// Whoever waits for the end of a request. One that failed for good may still be answered later.
class IAsyncCall {
public:
    virtual ~IAsyncCall() = default;
    virtual void HandleResult(const WebMessage& message) = 0;
    virtual void HandleTimeout(const WebMessage& message) = 0;
};

}
