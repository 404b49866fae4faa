#include "model/park/DebugSkipTimeCommand.h"
#include "server/Command.h"

#include <algorithm>

namespace server {
namespace {

using park::DebugSkipTimeCommand;

constexpr int kMinute = 60, kDay = 86400; // seconds

const Command kDebugSkipTime("debugSkipTime", [](Club& club, const engine::JsonValue& entry, Call& call) {
    if (!call.IsDevelopment)
        throw engine::Error("this change is for developers");
    DebugSkipTimeCommand skip;
    engine::ReadJson(entry, skip);
    if (!(skip.TimeToSkip >= DebugSkipTimeCommand::kFewestMinutes * kMinute
            && skip.TimeToSkip <= DebugSkipTimeCommand::kMostMinutes * kMinute))
        throw engine::Error("the span is not from a minute to a day");
    const int64_t start = core::EpochTime::NOW().ToLong() - static_cast<int64_t>(skip.TimeToSkip);
    club.LastDay = std::min(club.LastDay, start / kDay);
    return Done();
});

}
}
