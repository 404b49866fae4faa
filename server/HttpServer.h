#pragma once

#include <httplib.h>

#include <atomic>

namespace server {

// An HTTP server that no connection can hold up: each request has a limited time and size, a connection that
// is idle makes room for one that waits, and none outlasts the server's end. Each connection is served by a
// thread of its own.
class HttpServer final : public httplib::Server {
public:
    HttpServer();
    ~HttpServer() override;

    void Listen(); // Serves the port that was bound, until it is stopped.
    void Stop(); // Any thread may call it. Requests that are being answered still get their replies.

private:
    class Connection;
    class Workers;

    bool process_and_close_socket(socket_t socket) override;

    const int _ending; // a descriptor that becomes readable when the server stops
    std::atomic<int> _waiting = 0; // connections that have no thread yet
};

}
