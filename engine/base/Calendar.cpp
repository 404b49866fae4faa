/*
 * Converts between unix milliseconds and calendar parts, and writes those parts by a pattern. UTC
 * and local time share the same two conversions and differ only in the C library function passed
 * in. The formatter walks the pattern run by run, consuming a quoted stretch or a repeated letter
 * each time.
 */
#include "engine/base/Calendar.h"

#include <fmt/format.h>

#include <algorithm>
#include <ctime>

namespace engine {
namespace {

using Split = tm* (*)(const time_t*, tm*);

CalendarTime FromUnix(int64_t unixMilliseconds, Split split)
{
    time_t seconds = unixMilliseconds / 1000;
    int milliseconds = static_cast<int>(unixMilliseconds % 1000);
    // Division rounds towards zero, so moments before 1970 need a correction: -1 gives second 0
    // and -1 ms, which becomes second -1 and 999 ms.
    if (milliseconds < 0) {
        milliseconds += 1000;
        --seconds;
    }
    tm parts{};
    split(&seconds, &parts);
    return {parts.tm_year + 1900, parts.tm_mon + 1, parts.tm_mday, parts.tm_hour, parts.tm_min, parts.tm_sec,
        milliseconds, parts.tm_wday};
}

// Both join functions carry parts that are out of range, so 32 January becomes 1 February. The
// weekday is not read.
int64_t ToUnix(const CalendarTime& time, time_t (*join)(tm*))
{
    tm parts{};
    parts.tm_year = time.Year - 1900;
    parts.tm_mon = time.Month - 1;
    parts.tm_mday = time.Day;
    parts.tm_hour = time.Hour;
    parts.tm_min = time.Minute;
    parts.tm_sec = time.Second;
    parts.tm_isdst = -1; // let the time zone say
    return static_cast<int64_t>(join(&parts)) * 1000 + time.Millisecond;
}

// Pads to at most two digits and never cuts: 7 gives "7" or "07", and 12 stays "12" even for a
// single letter.
std::string Number(int value, size_t digits) { return fmt::format("{:0{}}", value, digits > 1 ? 2 : 1); }

}

CalendarTime ToUtc(int64_t unixMilliseconds) { return FromUnix(unixMilliseconds, gmtime_r); }

CalendarTime ToLocal(int64_t unixMilliseconds) { return FromUnix(unixMilliseconds, localtime_r); }

int64_t FromUtc(const CalendarTime& time) { return ToUnix(time, timegm); }

int64_t FromLocal(const CalendarTime& time) { return ToUnix(time, mktime); }

std::string FormatDate(const CalendarTime& time, std::string_view pattern)
{
    std::string text;
    while (!pattern.empty()) {
        const char letter = pattern.front();
        if (letter == '\'' || letter == '"') {
            // A quote that is never closed runs to the end of the pattern. For 'at' the closing
            // quote is at 3, so two characters are copied and four removed.
            const size_t end = std::min(pattern.find(letter, 1), pattern.size());
            text += pattern.substr(1, end - 1);
            pattern.remove_prefix(std::min(end + 1, pattern.size()));
            continue;
        }
        const size_t count = std::min(pattern.find_first_not_of(letter), pattern.size());
        switch (letter) {
        case 'd':
            text += Number(time.Day, count);
            break;
        case 'M':
            text += Number(time.Month, count);
            break;
        case 'y':
            // Three or more letters write the full year; 2026 becomes "26" with "yy".
            text += count > 2 ? fmt::format("{:04}", time.Year) : Number(time.Year % 100, count);
            break;
        case 'H':
            text += Number(time.Hour, count);
            break;
        case 'h':
            // Maps 0 to 12, 12 to 12 and 13 to 1, as a twelve-hour clock shows them.
            text += Number((time.Hour + 11) % 12 + 1, count);
            break;
        case 'm':
            text += Number(time.Minute, count);
            break;
        case 's':
            text += Number(time.Second, count);
            break;
        case 't':
            text += time.Hour < 12 ? "AM" : "PM";
            break;
        default:
            text += pattern.substr(0, count);
        }
        pattern.remove_prefix(count);
    }
    return text;
}

}
