#pragma once

#include <functional>
#include <memory>
#include <string>
#include <utility>
#include <vector>

namespace net {

struct HttpListenerRequest {
    std::string Method;
    std::string RawUrl; // the path with its query, as it was sent
    std::string Path;
    std::vector<std::pair<std::string, std::string>> Query; // decoded, in the order of the address
    std::string Authorization; // that header
    std::string Body;
};

struct HttpListenerResponse {
    int Status = 200;
    std::string ContentType = "text/plain";
    std::string Body;
};

// Answers small HTTP requests from this machine alone, each on one of its own threads.
class LoopbackListener {
public:
    using Responder = std::function<HttpListenerResponse(const HttpListenerRequest&)>;

    // Port 0 takes any free one. Requests wait until Run. A responder that throws gives status 500.
    // Browsers open connections ahead of their need, and the listener's end waits up to `idleSeconds` for
    // those.
    LoopbackListener(int port, Responder responder, int idleSeconds = 10);
    ~LoopbackListener(); // It waits for the requests that are being answered.

    int Port() const; // It is 0 when the port could not be had.
    void Run();

private:
    struct State;
    std::unique_ptr<State> _state;
};

}
