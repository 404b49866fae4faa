/*
 * Serves a promotion service and its web page over loopback HTTP, and records what the service is
 * asked. The constructor starts the listener, Configuration tells a game its port, and Answer
 * handles the requests. The mutex covers the recorded requests and the reply, which the test may
 * touch while a request is being answered.
 */
#include "support/Publisher.h"

namespace test {
namespace {

constexpr const char* kGames = R"([
    {"crosspromotion_active": false, "identifier": "org.example.Old", "is_installed": 0},
    {"crosspromotion_active": true, "identifier": "org.example.Puzzle", "is_installed": 0}])";

// The page starts by asking for the installed apps, requests the installation when the answer
// passes its check, and closes once that is registered. Its package and address must match
// kPackage and kStorePage.
constexpr const char* kWebApp = R"(<!DOCTYPE html><h1>More games</h1><script>
    const send = message => parent.postMessage(JSON.stringify(message), "*");
    const url = encodeURIComponent("https://store.example/puzzle?from=touchline");
    addEventListener("message", ({data}) => {
        if (data.function === "setInstalledApps" && data.argument === "")
            send({action: "InstallApp", targetGameId: 34, packageName: "org.example.Puzzle", url});
        if (data.function === "onInstallRegistered")
            send({action: "Close"});
    });
    send({action: "GetInstalledApps", promotedPackageNames: ["org.example.Puzzle"]});
</script>)";

}

Publisher::Publisher()
    : _listener(0, [this](const auto& request) { return Answer(request); })
{
    _listener.Run();
}

std::string Publisher::Configuration() const
{
    return "<config><publisher><gameid>12</gameid><crosspromo>http://127.0.0.1:"
        + std::to_string(_listener.Port()) + "</crosspromo></publisher></config>";
}

std::vector<std::string> Publisher::Requests()
{
    const std::lock_guard lock(_mutex);
    return _requests;
}

void Publisher::AnswerRegistrations(const std::string& reply)
{
    const std::lock_guard lock(_mutex);
    _reply = reply;
}

net::HttpListenerResponse Publisher::Answer(const net::HttpListenerRequest& request)
{
    // Answered before the lock and not recorded, so Requests lists calls to the service alone.
    if (request.Path == "/crosspromo2/dist/")
        return {200, "text/html", kWebApp};
    if (request.Path != "/crosspromo/")
        return {404};
    const std::lock_guard lock(_mutex);
    _requests.push_back(request.Method == "GET" ? request.RawUrl : request.Body);
    return {200, "application/json", request.Method == "GET" ? kGames : _reply};
}

}
