#include "publisher/cross_promotion/WebView.h"

#include "core/Localization.h"
#include "engine/base/Bytes.h"
#include "engine/base/Clock.h"
#include "engine/base/Files.h"
#include "engine/base/Json.h"
#include "engine/base/Text.h"
#include "engine/input/Device.h"

#include <fmt/format.h>

#include <chrono>
#include <utility>

namespace publisher {
namespace {

constexpr double kLongestAbsence = 30; // seconds
// A request of a tab that was closed cannot be told from another, so each waits only this long.
constexpr std::chrono::seconds kLongestWait(5);
constexpr int kIdleSeconds = 1; // Closing holds up the game for so long at most.
constexpr size_t kMostWaiting = 100; // messages or calls

std::string StartOf(const std::string& appAddress)
{
    engine::JsonWriter json;
    json.BeginObject().Key("address").Text(appAddress);
    json.Key("title").Text(core::Loca::Get("cross_promotion_title"));
    json.Key("farewell").Text(core::Loca::Get("cross_promotion_closed"));
    return json.EndObject().Take();
}

}

WebView::WebView(const std::string& appAddress)
    : _page(engine::content::Read("publisher/frame.html").value())
    , _start(StartOf(appAddress))
    , _token(engine::ToHex(engine::RandomBytes(32)))
    , _lastSeen(engine::Clock::Current().Seconds())
    , _listener(
          0, [this](const auto& request) { return Answer(request); }, kIdleSeconds)
{
    _listener.Run();
}

WebView::~WebView()
{
    const std::lock_guard lock(_mutex);
    _isEnding = true;
    _changed.notify_all();
}

bool WebView::OpenInBrowser() const
{
    return _listener.Port() != 0
        && engine::OpenAddress(fmt::format("http://127.0.0.1:{}/#{}", _listener.Port(), _token));
}

void WebView::CallScript(const std::string& function, const std::string& argument)
{
    engine::JsonWriter json;
    json.BeginObject().Key("function").Text(function).Key("argument").Text(argument).EndObject();
    const std::lock_guard lock(_mutex);
    if (_calls.size() < kMostWaiting)
        _calls.push_back(json.Take());
    _changed.notify_all();
}

std::vector<std::string> WebView::TakeMessages()
{
    const std::lock_guard lock(_mutex);
    return std::exchange(_messages, {});
}

bool WebView::IsAbandoned()
{
    const double now = engine::Clock::Current().Seconds();
    const std::lock_guard lock(_mutex);
    if (std::exchange(_wasAsked, false))
        _lastSeen = now;
    return now - _lastSeen > kLongestAbsence;
}

net::HttpListenerResponse WebView::Answer(const net::HttpListenerRequest& request)
{
    if (request.Path == "/")
        return {200, "text/html; charset=utf-8", _page};
    // Digests are compared, so that the time of the answer tells nothing of the token.
    if (engine::Sha256(request.Authorization) != engine::Sha256("Bearer " + _token))
        return {403};
    if (request.Path == "/start")
        return {200, "application/json", _start};
    if (request.Path == "/calls")
        return AwaitCalls();
    if (request.Path != "/message")
        return {404};
    const std::lock_guard lock(_mutex);
    if (_messages.size() >= kMostWaiting)
        return {429};
    _messages.push_back(request.Body);
    return {};
}

net::HttpListenerResponse WebView::AwaitCalls()
{
    std::unique_lock lock(_mutex);
    const uint64_t request = ++_newestRequest;
    _wasAsked = true;
    _changed.notify_all();
    _changed.wait_for(
        lock, kLongestWait, [&] { return _isEnding || request != _newestRequest || !_calls.empty(); });
    if (_isEnding || request != _newestRequest)
        return {410};
    return {200, "application/json", "[" + engine::Join(std::exchange(_calls, {}), ",") + "]"};
}

}
