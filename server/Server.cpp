#include "server/Server.h"

#include "engine/base/Clock.h"
#include "engine/base/Errors.h"
#include "engine/base/Files.h"
#include "server/HttpServer.h"
#include "server/Responder.h"

#include <fmt/format.h>

#include <thread>

namespace server {
namespace {

constexpr const char* kSessionCookie = "PHPSESSID";

std::filesystem::path Prepared(const std::filesystem::path& folder)
{
    std::filesystem::create_directories(folder);
    std::filesystem::permissions(folder, std::filesystem::perms::owner_all);
    return folder;
}

std::filesystem::path ShippedData() { return engine::content::Folder().parent_path() / "data"; }

std::string CookieOf(const httplib::Request& request)
{
    const std::string cookies = "; " + request.get_header_value("Cookie");
    const std::string name = std::string("; ") + kSessionCookie + "=";
    const size_t begin = cookies.find(name);
    if (begin == std::string::npos)
        return {};
    const size_t value = begin + name.size();
    return cookies.substr(value, cookies.find(';', value) - value);
}

}

// Speaks HTTP for the responder.
class Server::Shell {
public:
    explicit Shell(const Options& options)
        : Host(options.Host)
        , _responder(Prepared(options.Folder), options.Data.empty() ? ShippedData() : options.Data,
              options.IsDevelopment, options.Beginning)
    {
        if (options.IsDevelopment && !options.Host.starts_with("127."))
            throw engine::Error("a development server answers only this machine");
        if (options.Port < 0 || options.Port > 65535)
            throw engine::Error(fmt::format("there is no port {}", options.Port));
        _http.Post(
            "/", [this, clock = options.Clock](const httplib::Request& request, httplib::Response& response) {
                const engine::ClockScope scope(clock ? *clock : engine::Clock::Current());
                const Responder::Reply reply = _responder.Answer(CookieOf(request), request.body);
                if (!reply.Cookie.empty())
                    response.set_header("Set-Cookie",
                        fmt::format(
                            "{}={}; Path=/; HttpOnly; SameSite=Strict", kSessionCookie, reply.Cookie));
                if (reply.Failure.empty()) {
                    response.set_content(reply.Body, "application/json");
                } else {
                    response.status = 503;
                    response.set_content(reply.Failure, "text/plain");
                }
            });
        Port = options.Port;
        if (Port == 0)
            Port = _http.bind_to_any_port(Host);
        else if (!_http.bind_to_port(Host, Port))
            Port = -1;
        if (Port <= 0)
            throw engine::Error(fmt::format("the server cannot listen on {}:{}", Host, options.Port));
        _thread = std::thread([this] { _http.Listen(); });
        while (!_http.is_running()) // before that it could not be stopped
            std::this_thread::yield();
    }

    ~Shell()
    {
        _http.Stop();
        _thread.join();
    }

    const std::string Host;
    int Port = 0;

private:
    Responder _responder;
    HttpServer _http;
    std::thread _thread;
};

Server::Server(const Options& options)
    : _shell(std::make_unique<Shell>(options))
{
}

Server::~Server() = default;

int Server::Port() const { return _shell->Port; }

std::string Server::Endpoint() const { return fmt::format("http://{}:{}/", _shell->Host, _shell->Port); }

}
