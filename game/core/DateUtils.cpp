#include "core/DateUtils.h"

#include "core/Localization.h"
#include "engine/base/Calendar.h"
#include "engine/base/Clock.h"
#include "engine/base/Json.h"
#include "engine/base/Text.h"

#include <fmt/format.h>

#include <charconv>
#include <cmath>
#include <utility>

namespace core {
namespace {

std::string Formatted(DateTime time, std::string_view patternKey)
{
    return engine::FormatDate(engine::ToUtc(time.UnixMilliseconds), Loca::Get(patternKey));
}

}

int64_t DateUtils::GetTime() { return engine::Clock::Current().UnixMilliseconds(); }

int64_t DateUtils::ToUnixTime(DateTime time)
{
    return engine::ToInt64(engine::RoundHalfToEven(static_cast<double>(time.UnixMilliseconds) / 1000));
}

DateTime DateUtils::FromUnixTime(int64_t seconds) { return {seconds * 1000}; }

int64_t DateUtils::GetRemainingSeconds(DateTime time) { return (time.UnixMilliseconds - GetTime()) / 1000; }

bool DateUtils::DateEqualsToday(DateTime time, CalendarDay day)
{
    const auto split = day == CalendarDay::Utc ? engine::ToUtc : engine::ToLocal;
    const engine::CalendarTime date = split(time.UnixMilliseconds);
    const engine::CalendarTime today = split(GetTime());
    return date.Year == today.Year && date.Month == today.Month && date.Day == today.Day;
}

std::string DateUtils::DateString(DateTime time)
{
    return Formatted(time, "date_format_string_full_date_client");
}
std::string DateUtils::DateOnlyString(DateTime time)
{
    return Formatted(time, "date_format_string_day_only");
}

std::string DateUtils::twoDigits(int64_t number) { return fmt::format("{:02}", number); }

std::string DateUtils::timeString(double seconds, ShowHours showHours)
{
    const int64_t total = engine::ToInt64(std::ceil(seconds));
    const std::string minutesAndSeconds = twoDigits(total / 60 % 60) + ":" + twoDigits(total % 60);
    return showHours == ShowHours::Yes ? twoDigits(total / 3600) + ":" + minutesAndSeconds
                                       : minutesAndSeconds;
}

std::string DateUtils::timeSpanString(double span, ShowSeconds forceSec)
{
    if (span == 0)
        return "0 s";
    const int64_t total = engine::ToInt64(std::ceil(span));
    const int64_t seconds = total % 60;
    const int64_t minutes = total / 60 % 60;
    const int64_t hours = total / 3600;
    const int64_t days = hours / 24;
    const bool always = forceSec == ShowSeconds::Always;

    if (total < 60)
        return Loca::Get("time_span_seconds", {{"seconds", seconds}});
    if (hours == 0)
        return Loca::Get(
            "time_span_minutes_seconds", {{"minutes", minutes}, {"seconds", twoDigits(seconds)}});
    if (days == 0 && always)
        return Loca::Get("time_span_hours_minutes_seconds",
            {{"hours", hours}, {"minutes", twoDigits(minutes)}, {"seconds", twoDigits(seconds)}});
    if (days == 0 && minutes == 0)
        return Loca::Get("time_span_hours", {{"hours", hours}});
    if (days == 0)
        return Loca::Get("time_span_hours_minutes", {{"hours", hours}, {"minutes", twoDigits(minutes)}});
    if (always)
        return Loca::Get("time_span_days_hours_minutes_seconds",
            {{"days", days}, {"hours", hours % 24}, {"minutes", minutes}, {"seconds", seconds}});
    return Loca::Get("time_span_days_hours", {{"days", days}, {"hours", hours % 24}});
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
    : _before(std::exchange(DateUtils::ClientServerTimeDiff, std::chrono::milliseconds(0)))
{
}

DeviceTimes::~DeviceTimes() { DateUtils::ClientServerTimeDiff = _before; }

}

namespace engine {

bool Form<core::DateTime>::Read(const JsonValue& json, core::DateTime& time)
{
    const std::optional<int64_t> seconds = core::ReadUnixTime(json);
    time = seconds ? core::DateUtils::FromUnixTime(*seconds) : core::DateTime();
    return true;
}

void Form<core::DateTime>::Write(JsonWriter& json, const core::DateTime& time)
{
    if (time)
        json.Integer(core::DateUtils::ToUnixTime(time));
    else
        json.Null();
}

}
