#include "core/DateUtils.h"

#include "core/Localization.h"
#include "engine/base/Calendar.h"
#include "engine/base/Text.h"

#include <fmt/format.h>

#include <cmath>

namespace core {

std::string DateUtils::formatDate(DateTime time, std::string_view pattern)
{
    return engine::FormatDate(engine::ToLocal(time.UnixMilliseconds), pattern);
}

std::string DateUtils::DateString(DateTime time)
{
    return formatDate(time, Loca::Get("date_format_string_full_date_client"));
}
std::string DateUtils::MessageDateString(DateTime time)
{
    return formatDate(time, Loca::Get("date_format_string_message_date_client"));
}
std::string DateUtils::DateOnlyString(DateTime time)
{
    return formatDate(time, Loca::Get("date_format_string_day_only"));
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

}
