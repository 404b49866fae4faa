#include "net/LoopbackListener.h"

#include "engine/base/Percent.h"
#include "engine/base/Text.h"

#include <httplib.h>

#include <algorithm>
#include <thread>

namespace net {
namespace {

constexpr size_t kMaxBody = 64 << 10;
constexpr size_t kThreads = 8;

HttpListenerRequest RequestOf(const httplib::Request& sent)
{
    HttpListenerRequest request{
        sent.method, sent.target, sent.path, {}, sent.get_header_value("Authorization"), sent.body};
    const size_t mark = sent.target.find('?');
    const std::string query = mark == std::string::npos ? "" : sent.target.substr(mark + 1);
    for (const std::string_view pair : engine::Split(query, '&')) {
        const std::string_view key = pair.substr(0, pair.find('='));
        if (!pair.empty())
            request.Query.emplace_back(engine::PercentDecoded(key),
                engine::PercentDecoded(pair.substr(std::min(key.size() + 1, pair.size()))));
    }
    return request;
}

}

struct LoopbackListener::State {
    httplib::Server Http;
    std::thread Thread;
    std::atomic<bool> HasEnded = false;
    int Port = 0;
};

LoopbackListener::LoopbackListener(int port, Responder responder, int idleSeconds)
    : _state(std::make_unique<State>())
{
    httplib::Server& http = _state->Http;
    http.new_task_queue = [] { return new httplib::ThreadPool(kThreads); };
    http.set_socket_options([](socket_t socket) { // The library's own choice would let others share the port.
        const int yes = 1;
        setsockopt(socket, SOL_SOCKET, SO_REUSEADDR, &yes, sizeof yes);
    });
    http.set_payload_max_length(kMaxBody).set_keep_alive_max_count(1);
    http.set_keep_alive_timeout(idleSeconds).set_read_timeout(idleSeconds);
    http.set_exception_handler([](auto&, httplib::Response& response, auto) { response.status = 500; });
    const auto answer = [responder = std::move(responder)](
                            const httplib::Request& request, httplib::Response& response) {
        const HttpListenerResponse given = responder(RequestOf(request));
        response.status = given.Status;
        response.set_content(given.Body, given.ContentType);
    };
    // The pattern's length is bounded, because the library matches it by recursion.
    http.Get("/.{0,200}", answer).Post("/.{0,200}", answer);
    if (port == 0)
        _state->Port = std::max(0, http.bind_to_any_port("127.0.0.1"));
    else if (http.bind_to_port("127.0.0.1", port))
        _state->Port = port;
}

LoopbackListener::~LoopbackListener()
{
    Run(); // The library closes only a socket that it has served.
    _state->Http.stop();
    if (_state->Thread.joinable())
        _state->Thread.join();
}

int LoopbackListener::Port() const { return _state->Port; }

void LoopbackListener::Run()
{
    State& state = *_state;
    if (state.Port == 0 || state.Thread.joinable())
        return;
    state.Thread = std::thread([&state] {
        state.Http.listen_after_bind();
        state.HasEnded = true;
    });
    while (!state.Http.is_running() && !state.HasEnded) // Before that it could not be stopped.
        std::this_thread::yield();
}

}
