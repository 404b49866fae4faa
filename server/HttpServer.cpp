#include "server/HttpServer.h"

#include "model/net/RequestLimits.h"
#include "server/Addresses.h"
#include "server/ServerKey.h"
#include "server/Signals.h"

#include <openssl/err.h>
#include <openssl/ssl.h>

#include <algorithm>
#include <array>
#include <chrono>
#include <condition_variable>
#include <deque>
#include <fcntl.h>
#include <malloc.h>
#include <poll.h>
#include <sys/eventfd.h>
#include <sys/resource.h>
#include <thread>
#include <vector>

namespace server {
namespace {

using namespace std::chrono_literals;
using Clock = std::chrono::steady_clock;

constexpr size_t kMaxHeaders = 32 << 10;
constexpr size_t kMostThreads = 1024;
constexpr int kMostOfOneCaller = 64; // connections
constexpr size_t kMostUnread = 32 << 20; // bytes, of one caller
constexpr int kSendBuffer = 64 << 10; // bytes that the system takes over from a reply before they are read
constexpr int kMostHeaps = 4; // of all threads of the process
constexpr auto kRequestTime = 20s; // from its first byte to the last one of its reply
constexpr auto kCrowdedRequestTime = 2s; // the same while other connections wait
constexpr auto kIdleTime = 30s; // longer than a turn, so that its events need no new handshake
constexpr int kGlance = 100; // milliseconds between two looks at whether others wait

// Returns the status with which a request is refused unread, or 0. Only web pages name an origin, and none
// has any business here. A packed body could be of any size.
int RefusalOf(const httplib::Request& request)
{
    if (request.has_header("Origin"))
        return 403;
    if (std::strtoull(request.get_header_value("Content-Length").c_str(), nullptr, 10) > net::kLargestRequest)
        return 413;
    return request.has_header("Content-Encoding") ? 415 : 0;
}

// Drops the wishes that would make a reply costly: ranges repeat it any number of times, and every packing
// but gzip takes seconds.
void DropCostlyWishes(httplib::Request& request)
{
    request.ranges.clear();
    const bool takesGzip = request.get_header_value("Accept-Encoding").find("gzip") != std::string::npos;
    request.headers.erase("Accept-Encoding");
    if (takesGzip)
        request.set_header("Accept-Encoding", "gzip");
}

// Each connection is an open file, and most systems begin with a limit of 1,024.
void RaiseLimitOfOpenFiles()
{
    rlimit files{};
    getrlimit(RLIMIT_NOFILE, &files);
    files.rlim_cur = files.rlim_max;
    setrlimit(RLIMIT_NOFILE, &files);
}

// Each thread would otherwise have a heap of its own, which keeps the room of the largest reply it has made.
void ShareHeaps() { mallopt(M_ARENA_MAX, kMostHeaps); }

}

// Starts threads as they are needed and keeps them.
class HttpServer::Workers {
public:
    explicit Workers(std::atomic<int>& waiting)
        : _waiting(waiting)
    {
    }

    void Add(std::function<void()> job)
    {
        const std::lock_guard lock(_mutex);
        _jobs.push_back(std::move(job));
        try {
            if (_jobs.size() + _busy > _threads.size() && _threads.size() < kMostThreads)
                _threads.emplace_back([this] { Work(); });
        } catch (const std::system_error&) {
            // The system gives no more threads, so the job waits for one of those that there are.
        }
        CountWaiting();
        _changed.notify_one();
    }

    ~Workers()
    {
        {
            const std::lock_guard lock(_mutex);
            _isEnding = true;
        }
        _changed.notify_all();
        for (std::thread& thread : _threads)
            thread.join();
    }

private:
    void Work()
    {
        std::unique_lock lock(_mutex);
        for (;;) {
            _changed.wait(lock, [this] { return _isEnding || !_jobs.empty(); });
            if (_jobs.empty())
                return;
            const std::function<void()> job = std::move(_jobs.front());
            _jobs.pop_front();
            ++_busy;
            lock.unlock();
            job();
            lock.lock();
            --_busy;
            CountWaiting();
        }
    }

    void CountWaiting()
    {
        _waiting = static_cast<int>(std::max(_jobs.size() + _busy, _threads.size()) - _threads.size());
    }

    std::atomic<int>& _waiting;
    std::mutex _mutex;
    std::condition_variable _changed;
    std::deque<std::function<void()>> _jobs;
    std::vector<std::thread> _threads;
    size_t _busy = 0;
    bool _isEnding = false;
};

// A socket whose reads and writes fail once the present request has used up its time or its bytes. The
// handshake of TLS is a part of the first request.
class HttpServer::Connection final : public httplib::Stream {
public:
    Connection(HttpServer& server, socket_t socket, std::string caller)
        : _server(server)
        , _socket(socket)
        , _caller(std::move(caller))
        , _tls(server._key ? SSL_new(server._key->Context()) : nullptr)
        , _isBroken(server._key && !(_tls && SSL_set_fd(_tls, socket)))
    {
        if (_tls)
            SSL_set_accept_state(_tls);
    }

    ~Connection() override
    {
        if (_tls && !_isBroken)
            SSL_shutdown(_tls);
        SSL_free(_tls);
        ::shutdown(_socket, SHUT_RDWR);
        ::close(_socket);
    }

    // Returns whether another request has begun to arrive.
    bool AwaitRequest()
    {
        _since = Clock::now();
        if (_isBroken || (!HasUnread() && !Await(POLLIN, kIdleTime, 0s)))
            return false;
        _since = Clock::now();
        _allowance = kMaxHeaders;
        return true;
    }

    void AllowBody() { _allowance = net::kLargestRequest; }

    bool is_readable() const override
    {
        return HasUnread() || Await(POLLIN, kRequestTime, kCrowdedRequestTime);
    }
    bool is_writable() const override { return Await(POLLOUT, kRequestTime, kCrowdedRequestTime); }

    ssize_t read(char* to, size_t size) override
    {
        if (_allowance == 0 || (_begin == _end && !Receive())) {
            _isBroken = true;
            return -1;
        }
        size = std::min({size, _end - _begin, _allowance});
        std::copy_n(_buffer.data() + _begin, size, to);
        _begin += size;
        _allowance -= size;
        return static_cast<ssize_t>(size);
    }

    // The library hands over a whole reply at once, and keeps it in memory until this returns.
    ssize_t write(const char* from, size_t size) override
    {
        if (!_server.Hold(_caller, size)) {
            _isBroken = true;
            return -1;
        }
        for (size_t done = 0; done < size && !_isBroken;) {
            const ssize_t sent = is_writable() ? Send(from + done, size - done) : -1;
            _isBroken = sent <= 0;
            done += static_cast<size_t>(sent);
        }
        _server.Release(_caller, size);
        return _isBroken ? -1 : static_cast<ssize_t>(size);
    }

    void get_remote_ip_and_port(std::string& address, int&) const override { address = _caller; }
    void get_local_ip_and_port(std::string&, int&) const override { }
    socket_t socket() const override { return _socket; }

private:
    bool HasUnread() const { return _begin < _end || (_tls && SSL_has_pending(_tls)); }

    // Repeats a read or a write of TLS until it has moved bytes, and waits for the socket in between.
    template <class F>
    int Persist(F attempt)
    {
        for (;;) {
            ERR_clear_error();
            const int count = attempt();
            if (count > 0)
                return count;
            const int reason = SSL_get_error(_tls, count);
            if (reason != SSL_ERROR_WANT_READ && reason != SSL_ERROR_WANT_WRITE)
                return -1;
            if (!Await(reason == SSL_ERROR_WANT_READ ? POLLIN : POLLOUT, kRequestTime, kCrowdedRequestTime))
                return -1;
        }
    }

    ssize_t Send(const char* from, size_t size)
    {
        if (!_tls)
            return ::send(_socket, from, size, 0);
        return Persist([&] { return SSL_write(_tls, from, static_cast<int>(size)); });
    }

    bool Receive()
    {
        if (!is_readable())
            return false;
        const ssize_t count = _tls
            ? Persist([this] { return SSL_read(_tls, _buffer.data(), static_cast<int>(_buffer.size())); })
            : ::recv(_socket, _buffer.data(), _buffer.size(), 0);
        _begin = 0;
        _end = static_cast<size_t>(std::max<ssize_t>(count, 0));
        return count > 0;
    }

    // Returns whether the socket became ready in time. Once the server stops, only writing goes on.
    bool Await(short event, Clock::duration time, Clock::duration crowdedTime) const
    {
        for (;;) {
            pollfd watched[] = {{_socket, event, 0}, {_server._ending, POLLIN, 0}};
            ::poll(watched, 2, kGlance);
            const bool isReady = watched[0].revents != 0;
            if (watched[1].revents)
                return isReady && event == POLLOUT;
            if (isReady && (event == POLLOUT || crowdedTime == 0s))
                return true;
            if (Clock::now() - _since > (_server._waiting > 0 ? crowdedTime : time))
                return false;
            if (isReady)
                return true;
        }
    }

    HttpServer& _server;
    const socket_t _socket; // It never blocks.
    const std::string _caller;
    SSL* const _tls; // null for plain HTTP
    bool _isBroken;
    Clock::time_point _since;
    size_t _allowance = 0; // bytes that the present request may still have
    std::array<char, 16 << 10> _buffer;
    size_t _begin = 0, _end = 0; // what has been received and not read
};

HttpServer::HttpServer(const ServerKey* key)
    : _key(key)
    , _ending(eventfd(0, EFD_CLOEXEC))
{
    RaiseLimitOfOpenFiles();
    ShareHeaps();
    set_payload_max_length(net::kLargestRequest);
    set_keep_alive_timeout(kIdleTime.count());
    set_tcp_nodelay(true);
    set_socket_options([](socket_t socket) { // A port can be taken again right after its server was killed.
        const int yes = 1;
        setsockopt(socket, SOL_SOCKET, SO_REUSEADDR, &yes, sizeof yes);
        setsockopt(socket, SOL_SOCKET, SO_SNDBUF, &kSendBuffer, sizeof kSendBuffer);
    });
    set_pre_routing_handler([](const httplib::Request& request, httplib::Response& response) {
        const int refusal = RefusalOf(request);
        if (refusal)
            response.status = refusal;
        return refusal ? HandlerResponse::Handled : HandlerResponse::Unhandled;
    });
}

HttpServer::~HttpServer()
{
    ::close(_ending);
    if (svr_sock_ != INVALID_SOCKET)
        ::close(svr_sock_);
}

int HttpServer::Bind(const std::string& host, int port)
{
    const int bound = port == 0 ? bind_to_any_port(host) : bind_to_port(host, port) ? port : -1;
    if (bound > 0) {
        ::listen(svr_sock_, SOMAXCONN); // The library lets only five connections queue up.
        ::fcntl(svr_sock_, F_SETFL, O_NONBLOCK);
    }
    return bound;
}

void HttpServer::Listen()
{
    BlockBrokenPipes();
    Workers workers(_waiting);
    for (;;) {
        pollfd watched[] = {{svr_sock_, POLLIN, 0}, {_ending, POLLIN, 0}};
        ::poll(watched, 2, -1);
        if (watched[1].revents)
            return;
        sockaddr_storage storage{};
        socklen_t size = sizeof storage;
        auto& address = reinterpret_cast<sockaddr&>(storage);
        const socket_t socket = ::accept4(svr_sock_, &address, &size, SOCK_CLOEXEC | SOCK_NONBLOCK);
        if (socket < 0)
            std::this_thread::sleep_for(1ms); // There may be no more open files for a moment.
        else if (const std::string caller = CallerOf(address); Admit(caller))
            workers.Add([this, socket, caller] { Serve(socket, caller); });
        else
            ::close(socket);
    }
}

void HttpServer::Stop() { eventfd_write(_ending, 1); }

bool HttpServer::Admit(const std::string& caller)
{
    const std::lock_guard lock(_callersMutex);
    int& connections = _callers[caller].Connections;
    if (connections >= kMostOfOneCaller && caller != kOwnAddress)
        return false;
    ++connections;
    return true;
}

void HttpServer::Dismiss(const std::string& caller)
{
    const std::lock_guard lock(_callersMutex);
    if (--_callers[caller].Connections == 0)
        _callers.erase(caller);
}

bool HttpServer::Hold(const std::string& caller, size_t bytes)
{
    const std::lock_guard lock(_callersMutex);
    size_t& unread = _callers[caller].Unread;
    if (unread + bytes > kMostUnread && caller != kOwnAddress)
        return false;
    unread += bytes;
    return true;
}

void HttpServer::Release(const std::string& caller, size_t bytes)
{
    const std::lock_guard lock(_callersMutex);
    _callers[caller].Unread -= bytes;
}

void HttpServer::Serve(socket_t socket, const std::string& caller)
{
    Connection connection(*this, socket, caller);
    while (connection.AwaitRequest()) {
        const bool isLast = _waiting > 0;
        bool isClosed = false, isAdmitted = false;
        // The library calls this between headers and body, unless it has refused the headers itself.
        const auto admit = [&](httplib::Request& request) {
            DropCostlyWishes(request);
            isAdmitted = request.method == "POST" && !RefusalOf(request);
            if (isAdmitted)
                connection.AllowBody();
        };
        // Newer versions of the library want to be told both addresses.
        const auto process = [&](auto& stream) {
            if constexpr (requires { process_request(stream, isLast, isClosed, admit); })
                return process_request(stream, isLast, isClosed, admit);
            else
                return process_request(stream, caller, 0, "", 0, isLast, isClosed, admit);
        };
        // The unread body of a request that was not admitted must not pass for the next request.
        if (!process(connection) || !isAdmitted || isClosed || isLast)
            break;
    }
    Dismiss(caller);
}

}
