#pragma once

#include "core/measuring/PeakMeter.h"
#include "core/measuring/Profiler.h"
#include "engine/base/OrderedMap.h"

namespace core {

// Closing a window counts its last stretch as unused, also when a use is still going on.
class DefaultLoadMonitor final : public ILoadMonitor {
public:
    void StartUse(const std::string& tag) override { _tokens[tag].ChangeUseCount(1); }
    void StopUse(const std::string& tag) override { _tokens[tag].ChangeUseCount(-1); }
    void Watch(const std::string& tag) override;
    void Unwatch(const std::string& tag) override { _tokens[tag].Stop(); }
    std::vector<LoadRecord> Records() const override;
    void ResetAll() override { _tokens.clear(); }

private:
    struct UsageToken {
        UsageToken();
        void ChangeUseCount(int by);
        void Start();
        void Stop();

        int UseCount = 0;
        double LastSeconds; // When the count last changed, or the window was opened.
        double UsedSeconds = 0, UnusedSeconds = 0;
        bool Active = false; // A window has been opened.
        SeriesMeter Shares;
    };

    engine::OrderedMap<std::string, UsageToken> _tokens;
};

}
