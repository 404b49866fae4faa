#pragma once

#include "net/HttpTransport.h"
#include "support/Game.h"

#include <algorithm>
#include <memory>
#include <vector>

namespace test {

// The real network, but for what it loses and delays. Times are those of the game's clock.
class Weather final : public net::IHttpTransport {
public:
    enum class Kind { Fair, LosesRequests, LosesReplies };
    static inline Kind Now = Kind::Fair;
    static inline int LostReplies = 0;
    static inline double Delay = 0; // seconds from a request to its reply, at least
    static inline int LosesOneIn = 0; // Of so many exchanges one is lost, on its way out and back by turns.
    static inline bool IsPunctual =
        false; // Each frame waits for the server, so a busy machine delays nothing.

    static void Cut(double seconds) { _cutUntil = Time() + seconds; } // Nothing passes for so long.
    static void Clear()
    {
        Now = Kind::Fair;
        Delay = _cutUntil = 0;
        LosesOneIn = 0;
        IsPunctual = false;
    }

    void Send(const engine::Ref<net::WebRequest>& request) override
    {
        const auto inner = engine::MakeRef<net::WebRequest>(*request);
        const bool isUnlucky = LosesOneIn > 0 && ++_sent % LosesOneIn == 0;
        const bool losesReply = isUnlucky && _sent / LosesOneIn % 2 == 0;
        if (Now == Kind::LosesRequests || IsCut() || (isUnlucky && !losesReply)) {
            inner->isDone = true;
            inner->Error = "the request was lost";
        } else {
            _network->Send(inner);
        }
        _exchanges.push_back({request, inner, Time() + Delay, losesReply});
    }

    void Update() override
    {
        _network->Update();
        while (
            IsPunctual && !std::ranges::all_of(_exchanges, [](auto& each) { return each.Inner->isDone; })) {
            std::this_thread::sleep_for(std::chrono::microseconds(200));
            _network->Update();
        }
        std::erase_if(_exchanges, [](const Exchange& exchange) {
            if (!exchange.Inner->isDone || Time() < exchange.DueAt)
                return false;
            const auto& request = exchange.Request;
            request->Error = exchange.Inner->Error;
            request->IsExplained = exchange.Inner->IsExplained;
            if (Now == Kind::LosesReplies || IsCut() || exchange.LosesReply) {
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
        double DueAt;
        bool LosesReply;
    };

    static double Time() { return engine::Clock::Current().Seconds(); }
    static bool IsCut() { return Time() < _cutUntil; }

    static inline double _cutUntil = 0;
    int _sent = 0;
    std::unique_ptr<net::IHttpTransport> _network = MakePatientTransport();
    std::vector<Exchange> _exchanges;
};

inline std::unique_ptr<net::IHttpTransport> MakeWeather() { return std::make_unique<Weather>(); }

}
