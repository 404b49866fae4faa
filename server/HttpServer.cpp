#include "server/HttpServer.h"

#include <algorithm>
#include <array>
#include <chrono>
#include <condition_variable>
#include <deque>
#include <mutex>
#include <poll.h>
#include <sys/eventfd.h>
#include <thread>
#include <vector>

namespace server {
namespace {

using namespace std::chrono_literals;
using Clock = std::chrono::steady_clock;

constexpr size_t kMaxBody = 4 << 20;
constexpr size_t kMaxHeaders = 32 << 10;
constexpr size_t kMostThreads = 256;
constexpr auto kRequestTime = 20s; // from its first byte to the last one of its reply
constexpr auto kCrowdedRequestTime = 2s; // the same while other connections wait
constexpr auto kIdleTime = 5s;
constexpr int kGlance = 100; // milliseconds between two looks at whether others wait

// Returns the status with which a request is refused unread, or 0. Only web pages name an origin, and none
// has any business here. A packed body could be of any size.
int RefusalOf(const httplib::Request& request)
{
    if (request.has_header("Origin"))
        return 403;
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

}

// Starts threads as they are needed and keeps them.
class HttpServer::Workers final : public httplib::TaskQueue {
public:
    explicit Workers(std::atomic<int>& waiting)
        : _waiting(waiting)
    {
    }

    void enqueue(std::function<void()> job) override
    {
        const std::lock_guard lock(_mutex);
        _jobs.push_back(std::move(job));
        if (_jobs.size() + _busy > _threads.size() && _threads.size() < kMostThreads)
            _threads.emplace_back([this] { Work(); });
        CountWaiting();
        _changed.notify_one();
    }

    void shutdown() override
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

// A socket whose reads and writes fail once the present request has used up its time or its bytes.
class HttpServer::Connection final : public httplib::Stream {
public:
    Connection(const HttpServer& server, socket_t socket)
        : _server(server)
        , _socket(socket)
    {
    }

    ~Connection() override
    {
        ::shutdown(_socket, SHUT_RDWR);
        ::close(_socket);
    }

    // Returns whether another request has begun to arrive.
    bool AwaitRequest()
    {
        _since = Clock::now();
        if (_begin == _end && (_isBroken || !Await(POLLIN, kIdleTime, 0s)))
            return false;
        _since = Clock::now();
        _allowance = kMaxHeaders;
        return !_isBroken;
    }

    void AllowBody() { _allowance += kMaxBody; }

    bool is_readable() const override
    {
        return _begin < _end || Await(POLLIN, kRequestTime, kCrowdedRequestTime);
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

    ssize_t write(const char* from, size_t size) override
    {
        for (size_t done = 0; done < size;) {
            const ssize_t sent =
                is_writable() ? ::send(_socket, from + done, size - done, MSG_DONTWAIT | MSG_NOSIGNAL) : -1;
            if (sent < 0)
                return -1;
            done += static_cast<size_t>(sent);
        }
        return static_cast<ssize_t>(size);
    }

    // Nobody here asks for addresses.
    void get_remote_ip_and_port(std::string&, int&) const override { }
    void get_local_ip_and_port(std::string&, int&) const override { }
    socket_t socket() const override { return _socket; }

private:
    bool Receive()
    {
        const ssize_t count =
            is_readable() ? ::recv(_socket, _buffer.data(), _buffer.size(), MSG_DONTWAIT) : -1;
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

    const HttpServer& _server;
    const socket_t _socket;
    Clock::time_point _since;
    size_t _allowance = 0; // bytes that the present request may still have
    bool _isBroken = false;
    std::array<char, 16 << 10> _buffer;
    size_t _begin = 0, _end = 0; // what has been received and not read
};

HttpServer::HttpServer()
    : _ending(eventfd(0, EFD_CLOEXEC))
{
    new_task_queue = [this] { return new Workers(_waiting); };
    set_payload_max_length(kMaxBody);
    set_tcp_nodelay(true);
    set_socket_options([](socket_t socket) { // A port can be taken again right after its server was killed.
        const int yes = 1;
        setsockopt(socket, SOL_SOCKET, SO_REUSEADDR, &yes, sizeof yes);
    });
    set_pre_routing_handler([](const httplib::Request& request, httplib::Response& response) {
        const int refusal = RefusalOf(request);
        if (refusal)
            response.status = refusal;
        return refusal ? HandlerResponse::Handled : HandlerResponse::Unhandled;
    });
}

HttpServer::~HttpServer() { ::close(_ending); }

void HttpServer::Listen()
{
    ::listen(svr_sock_, SOMAXCONN); // The library lets only five connections queue up.
    listen_after_bind();
}

void HttpServer::Stop()
{
    eventfd_write(_ending, 1);
    stop();
}

bool HttpServer::process_and_close_socket(socket_t socket)
{
    Connection connection(*this, socket);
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
        // The unread body of a request that was not admitted must not pass for the next request.
        if (!process_request(connection, isLast, isClosed, admit) || !isAdmitted || isClosed || isLast)
            break;
    }
    return true;
}

}
