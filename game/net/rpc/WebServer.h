#pragma once

#include "net/LoopbackListener.h"

#include <functional>
#include <list>
#include <string>
#include <vector>

namespace net {

// Answers every request below its prefixes with a page, on threads of its own.
class WebServer {
public:
    using Responder = std::function<std::string(const HttpListenerRequest&)>;

    // A prefix is "http://localhost:8080/pages/", or the same with 127.0.0.1; port 0 takes any free one.
    // Throws for any other host, for a port that is in use, and without a prefix or a responder.
    WebServer(const std::vector<std::string>& prefixes, const Responder& method);
    WebServer(const Responder& method, const std::vector<std::string>& prefixes)
        : WebServer(prefixes, method)
    {
    }

    int Port() const
    {
        return _listeners.empty() ? 0 : _listeners.front().Port();
    } // the lowest that was asked for
    void Run();
    void Stop() { _listeners.clear(); }

private:
    std::list<LoopbackListener> _listeners;
};

// A responder whose page shows the address and the query that it was asked for.
std::string SendResponse(const HttpListenerRequest& request);

}
