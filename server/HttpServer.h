#pragma once

#include <httplib.h>

#include <atomic>
#include <map>
#include <mutex>
#include <string>

namespace server {

class ServerKey;

// An HTTP server that no connection can hold up: each request has a limited time and size, each address a
// limited number of connections and of bytes that it has not read yet, a connection that is idle makes room
// for one that waits, and none outlasts the server's end. Each connection is served by a thread of its own.
// The remote address of a request is the one that CallerOf gives.
class HttpServer final : public httplib::Server {
public:
    // With a key it speaks only TLS. The key must outlive it.
    explicit HttpServer(const ServerKey* key = nullptr);
    ~HttpServer() override;

    int Bind(const std::string& host, int port); // Returns the port, which 0 leaves open, or -1.
    void Listen(); // Serves the port that was bound, until it is stopped.
    void Stop(); // Any thread may call it. Requests that are being answered still get their replies.

private:
    class Connection;
    class Workers;
    struct Caller {
        int Connections = 0;
        size_t Unread = 0; // bytes of replies that are being sent
    };

    bool Admit(const std::string& caller);
    void Dismiss(const std::string& caller);
    // Returns whether the caller may be sent so many more bytes. Then they count until they are released.
    bool Hold(const std::string& caller, size_t bytes);
    void Release(const std::string& caller, size_t bytes);
    void Serve(socket_t socket, const std::string& caller);

    const ServerKey* const _key;
    const int _ending; // a descriptor that becomes readable when the server stops
    std::atomic<int> _waiting = 0; // connections that have no thread yet
    std::mutex _callersMutex;
    std::map<std::string, Caller> _callers; // those with a connection
};

}
