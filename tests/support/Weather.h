#pragma once

#include "net/HttpTransport.h"
#include "support/Game.h"

#include <memory>
#include <vector>

namespace test {

// The real network, but for what it loses.
class Weather final : public net::IHttpTransport {
public:
    enum class Kind { Fair, LosesRequests, LosesReplies };
    static inline Kind Now = Kind::Fair;
    static inline int LostReplies = 0;

    void Send(const engine::Ref<net::WebRequest>& request) override
    {
        const auto inner = engine::MakeRef<net::WebRequest>(*request);
        if (Now == Kind::LosesRequests) {
            inner->isDone = true;
            inner->Error = "the request was lost";
        } else {
            _network->Send(inner);
        }
        _exchanges.push_back({request, inner});
    }

    void Update() override
    {
        _network->Update();
        std::erase_if(_exchanges, [](const Exchange& exchange) {
            if (!exchange.Inner->isDone)
                return false;
            const auto& request = exchange.Request;
            request->Error = exchange.Inner->Error;
            if (Now == Kind::LosesReplies) {
                request->Error = "the reply was lost";
                ++LostReplies;
            }
            request->Result = exchange.Inner->Result;
            request->ResponseHeaders = exchange.Inner->ResponseHeaders;
            request->isDone = true;
            return true;
        });
    }

private:
    struct Exchange {
        engine::Ref<net::WebRequest> Request, Inner;
    };
    std::unique_ptr<net::IHttpTransport> _network = MakePatientTransport();
    std::vector<Exchange> _exchanges;
};

inline std::unique_ptr<net::IHttpTransport> MakeWeather() { return std::make_unique<Weather>(); }

}
