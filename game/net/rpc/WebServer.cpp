/*
 * Serves pages to this machine. The constructor sorts the prefixes by port and makes one listener
 * for each port, which answers from its own copy of that port's paths and of the responder. Run
 * starts the listeners once they all exist.
 */
#include "net/rpc/WebServer.h"

#include "engine/base/Errors.h"
#include "engine/base/Log.h"
#include "engine/base/Percent.h"

#include <algorithm>
#include <map>
#include <regex>

namespace net {

WebServer::WebServer(const std::vector<std::string>& prefixes, const Responder& method)
{
    if (prefixes.empty())
        throw engine::ArgumentError("prefixes");
    if (!method)
        throw engine::ArgumentError("method");
    const std::regex local(R"(http://(?:localhost|127\.0\.0\.1):(\d{1,5})(/(?:.*/)?))");
    std::map<int, std::vector<std::string>> pathsOfPorts;
    for (const std::string& prefix : prefixes) {
        std::smatch parts;
        if (!std::regex_match(prefix, parts, local) || std::stoi(parts[1]) > 65535)
            throw engine::ArgumentError("this is no prefix on this machine: " + prefix);
        pathsOfPorts[std::stoi(parts[1])].push_back(parts[2]);
    }
    for (const auto& [port, below] : pathsOfPorts) {
        const auto answer = [method, paths = below](const HttpListenerRequest& request) {
            const auto isAbove = [&](const std::string& path) { return request.Path.starts_with(path); };
            if (std::ranges::none_of(paths, isAbove))
                return HttpListenerResponse{404};
            return HttpListenerResponse{200, "text/html; charset=utf-8", method(request)};
        };
        if (_listeners.emplace_back(port, answer).Port() == 0)
            throw engine::Error("port " + std::to_string(port) + " is in use");
    }
}

void WebServer::Run()
{
    engine::Log(engine::LogKind::Log, "Webserver running...");
    for (LoopbackListener& listener : _listeners)
        listener.Run();
}

std::string SendResponse(const HttpListenerRequest& request)
{
    std::string text = request.RawUrl;
    for (const auto& [key, value] : request.Query)
        text += key + ": " + value;
    // The text comes from the request, so it is escaped before it becomes part of the page.
    return "<HTML><BODY>My web page.<br>" + engine::WithEntities(text) + "</BODY></HTML>";
}

}
