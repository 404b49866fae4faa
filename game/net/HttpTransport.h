#pragma once

#include "core/Services.h"
#include "engine/base/OrderedMap.h"
#include "engine/base/Ref.h"

#include <memory>
#include <string>
#include <utility>
#include <vector>

namespace net {

inline constexpr const char* kUnknownHost = "Cannot resolve destination host"; // as the Error of a request

// One exchange with a server. Whoever sent it looks at isDone; letting go of it breaks it off.
struct WebRequest {
    std::string url;
    std::string bytes; // posted
    bool isDownload = false; // The address is only fetched, and nothing is posted.
    bool isHead = false; // Of a download, only the headers are fetched.
    engine::OrderedMap<std::string, std::string> RequestHeaders;

    bool isDone = false;
    float Progress = 0; // the part of the reply that has come, as far as its length is known
    int Status = 0; // It is 0 when there was no answer.
    std::string Error; // empty when there was an answer
    bool IsExplained = false; // The server was reached, and the error is its own sentence.
    std::vector<std::pair<std::string, std::string>> ResponseHeaders; // names in lower case, some repeated
    std::string Result;
};

// Carries requests over the network. Tests put one in its place that loses and delays them.
class IHttpTransport : public core::IService {
public:
    virtual void Send(const engine::Ref<WebRequest>& request) = 0;
    virtual void Update() = 0; // once a frame; never waits
};

// Speaks HTTPS with a verified server, and plain HTTP only within this machine.
std::unique_ptr<IHttpTransport> MakeHttpTransport();

}
