#include "server/Server.h"

#include "engine/base/Clock.h"
#include "engine/base/Errors.h"
#include "engine/base/Files.h"
#include "server/Addresses.h"
#include "server/Assets.h"
#include "server/HttpServer.h"
#include "server/Responder.h"
#include "server/ServerKey.h"

#include <fmt/format.h>

#include <thread>
#include <unistd.h>

namespace server {
namespace {

constexpr const char* kSessionCookie = "PHPSESSID";

std::filesystem::path Prepared(const std::filesystem::path& folder)
{
    std::filesystem::create_directories(folder);
    std::filesystem::permissions(folder, std::filesystem::perms::owner_all);
    return folder;
}

const Options& Checked(const Options& options)
{
    if (options.IsDevelopment && !IsLoopback(options.Host))
        throw engine::Error("a development server answers only this machine");
    if (options.Port < 0 || options.Port > 65535)
        throw engine::Error(fmt::format("there is no port {}", options.Port));
    if (!IsLoopback(options.Host) && ::access(RefereeProgram().c_str(), X_OK) != 0)
        throw engine::Error(
            fmt::format("a server for others needs its referee, {}", RefereeProgram().string()));
    return options;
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
        : Host(Checked(options).Host)
        , _responder(Prepared(options.Folder), options.Data.empty() ? ShippedData() : options.Data,
              options.IsDevelopment, options.Beginning, {.Clock = options.Clock})
        , _key(IsLoopback(Host) ? nullptr : std::make_unique<ServerKey>(options.Folder / "key.pem"))
        , _http(_key.get())
    {
        _http.Post(
            "/", [this, clock = options.Clock](const httplib::Request& request, httplib::Response& response) {
                const engine::ClockScope scope(clock ? *clock : engine::Clock::Current());
                const Responder::Reply reply =
                    _responder.Answer(CookieOf(request), request.body, request.remote_addr);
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
        _http.Post("/relay",
            [this, clock = options.Clock](const httplib::Request& request, httplib::Response& response) {
                const engine::ClockScope scope(clock ? *clock : engine::Clock::Current());
                const RelayDesk::Answer answer =
                    _responder.AnswerRelay(CookieOf(request), request.body, request.remote_addr);
                response.status = answer.Status;
                response.set_content(answer.Body, "application/json");
            });
        ServeAssets(_http, (options.Data.empty() ? ShippedData() : options.Data) / "assets");
        Port = _http.Bind(Host, options.Port);
        if (Port <= 0 && Host == kEveryAddress) { // The machine may have no IPv6.
            Host = "0.0.0.0";
            Port = _http.Bind(Host, options.Port);
        }
        if (Port <= 0)
            throw engine::Error(
                fmt::format("the server cannot listen on port {} of {}; another program may be using it",
                    options.Port, options.Host == kEveryAddress ? "this machine" : Host));
        _thread = std::thread([this] { _http.Listen(); });
    }

    ~Shell()
    {
        _http.Stop();
        _responder.HoldNoMore();
        _thread.join();
    }

    std::string Key() const { return _key ? _key->Fingerprint() : ""; }

    std::string Host;
    int Port = 0;

private:
    Responder _responder;
    const std::unique_ptr<ServerKey> _key;
    HttpServer _http;
    std::thread _thread;
};

Server::Server(const Options& options)
    : _shell(std::make_unique<Shell>(options))
{
}

Server::~Server() = default;

int Server::Port() const { return _shell->Port; }

std::string Server::Endpoint() const
{
    const std::string& host = _shell->Host;
    return fmt::format("{}://{}:{}/", Key().empty() ? "http" : "https",
        IsEveryAddress(host) ? kOwnAddress : std::string_view(AddressesOf(host).front()), Port());
}

std::string Server::Key() const { return _shell->Key(); }

std::vector<std::string> Server::Invitations() const
{
    std::vector<std::string> lines;
    if (!Key().empty()) {
        for (const std::string& address : AddressesOf(_shell->Host))
            lines.push_back(fmt::format("{}:{}/{}", address, Port(), Key()));
    }
    return lines;
}

}
