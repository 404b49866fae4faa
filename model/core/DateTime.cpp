#include "model/core/DateTime.h"

#include "engine/base/Calendar.h"
#include "engine/base/Clock.h"
#include "engine/base/Json.h"
#include "engine/base/Text.h"

#include <charconv>
#include <utility>

namespace core {

void Clocks::TakeOverServerTime(DateTime serverTime)
{
    // The server tells whole seconds and its reply takes a while, so a small change is only noise. Following
    // it would shift the times that were read before against those that are sent afterwards.
    constexpr std::chrono::seconds kNoise{2};
    if (!serverTime)
        return;
    const std::chrono::milliseconds measured(GetTime() - serverTime.UnixMilliseconds);
    if (std::chrono::abs(measured - ClientServerTimeDiff) > kNoise)
        ClientServerTimeDiff = std::chrono::floor<std::chrono::seconds>(measured);
}

int64_t Clocks::GetTime() { return engine::Clock::Current().UnixMilliseconds(); }

int64_t Clocks::ToUnixTime(DateTime time)
{
    return engine::ToInt64(engine::RoundHalfToEven(static_cast<double>(time.UnixMilliseconds) / 1000));
}

DateTime Clocks::FromUnixTime(int64_t seconds) { return {seconds * 1000}; }

int64_t Clocks::GetRemainingSeconds(DateTime time) { return (time.UnixMilliseconds - GetTime()) / 1000; }

bool Clocks::DateEqualsToday(DateTime time, CalendarDay day)
{
    const auto split = day == CalendarDay::Utc ? engine::ToUtc : engine::ToLocal;
    const engine::CalendarTime date = split(time.UnixMilliseconds);
    const engine::CalendarTime today = split(GetTime());
    return date.Year == today.Year && date.Month == today.Month && date.Day == today.Day;
}

std::optional<int64_t> ReadUnixTime(const engine::JsonValue& json)
{
    constexpr int64_t kLast = 253'402'300'799; // the end of year 9999
    int64_t seconds = kLast + 1;
    if (json.GetKind() == engine::JsonValue::Kind::Integer) {
        seconds = json.AsInteger();
    } else if (json.GetKind() == engine::JsonValue::Kind::Text) {
        const std::string_view text = engine::Trim(json.AsText());
        const char* const end = text.data() + text.size();
        const auto read = std::from_chars(text.data(), end, seconds);
        if (read.ec != std::errc() || read.ptr != end)
            return std::nullopt;
    }
    return seconds > DateTime::kNone / 1000 && seconds <= kLast ? std::optional(seconds) : std::nullopt;
}

DeviceTimes::DeviceTimes()
    : _before(std::exchange(Clocks::ClientServerTimeDiff, std::chrono::milliseconds(0)))
{
}

DeviceTimes::~DeviceTimes() { Clocks::ClientServerTimeDiff = _before; }

}

namespace engine {

bool Form<core::DateTime>::Read(const JsonValue& json, core::DateTime& time)
{
    const std::optional<int64_t> seconds = core::ReadUnixTime(json);
    time = seconds ? core::Clocks::FromUnixTime(*seconds) : core::DateTime();
    return true;
}

void Form<core::DateTime>::Write(JsonWriter& json, const core::DateTime& time)
{
    if (time)
        json.Integer(core::Clocks::ToUnixTime(time));
    else
        json.Null();
}

}
