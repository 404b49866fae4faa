#include "net/Fetch.h"

#include "engine/base/Clock.h"

namespace net {

engine::Ref<WebRequest> MakeDownload(const std::string& url)
{
    const auto request = engine::MakeRef<WebRequest>();
    request->url = url;
    request->isDownload = true;
    return request;
}

engine::Routine Fetch(core::Service<IHttpTransport> transport, engine::Ref<WebRequest> request)
{
    constexpr double kLongestSilence = 30; // seconds
    transport->Send(request);
    size_t received = 0;
    double lastHeard = engine::Clock::Current().Seconds();
    while (!request->isDone) {
        const double now = engine::Clock::Current().Seconds();
        if (request->Result.size() > received) {
            received = request->Result.size();
            lastHeard = now;
        } else if (now - lastHeard > kLongestSilence) {
            request->Error = "nothing has come for 30 seconds";
            co_return;
        }
        co_await engine::NextFrame();
    }
}

}
