/*
 * Splits the time of each tag into used and unused seconds and turns a closed window into one
 * share. Time is booked afterwards: a change of the use count or a closing adds the stretch since
 * LastSeconds to one of the sums. The use count outlives the windows, so a use may span several.
 */
#include "core/measuring/DefaultLoadMonitor.h"

#include "engine/base/Clock.h"

namespace core {
namespace {

double Now() { return engine::Clock::Current().Seconds(); }

}

DefaultLoadMonitor::UsageToken::UsageToken()
    : LastSeconds(Now())
{
}

void DefaultLoadMonitor::UsageToken::ChangeUseCount(int by)
{
    // The stretch that ends now belongs to the count before the change, so it is booked first.
    const double now = Now();
    (UseCount > 0 ? UsedSeconds : UnusedSeconds) += now - LastSeconds;
    LastSeconds = now;
    // A stop without a start leaves the count at 0.
    UseCount = std::max(0, UseCount + by);
}

void DefaultLoadMonitor::UsageToken::Start()
{
    Active = true;
    LastSeconds = Now();
    UsedSeconds = UnusedSeconds = 0;
    ++Shares.Frames;
}

void DefaultLoadMonitor::UsageToken::Stop()
{
    UnusedSeconds += Now() - LastSeconds;
    // 2 seconds used and 6 unused give 0.25. Without any use the share is 0, which also avoids 0 /
    // 0 in an empty window.
    Shares.Add(UsedSeconds > 0 ? UsedSeconds / (UsedSeconds + UnusedSeconds) : 0);
}

void DefaultLoadMonitor::Watch(const std::string& tag)
{
    UsageToken& token = _tokens[tag];
    if (token.Active)
        token.Stop();
    token.Start();
}

std::vector<LoadRecord> DefaultLoadMonitor::Records() const
{
    std::vector<LoadRecord> records;
    for (const auto& [tag, token] : _tokens)
        records.push_back({tag, token.Shares.Last, token.Shares.Peak, token.Shares.Average()});
    return records;
}

}
