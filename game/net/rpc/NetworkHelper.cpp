#include "net/rpc/NetworkHelper.h"

#include "net/Fetch.h"

#include <chrono>
#include <thread>

namespace net {

// The game's transport would finish other requests in the middle of a frame, so this has one of its own.
bool NetworkHelper::IsUrlReachable(const std::string& url)
{
    using namespace std::chrono_literals;
    const auto transport = MakeHttpTransport();
    const engine::Ref<WebRequest> request = MakeDownload(url);
    request->isHead = true;
    transport->Send(request);
    const auto end = std::chrono::steady_clock::now() + 15s;
    for (transport->Update(); !request->isDone && std::chrono::steady_clock::now() < end; transport->Update())
        std::this_thread::sleep_for(2ms);
    return request->Status == 200;
}

}
