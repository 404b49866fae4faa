#pragma once

#include <cstdint>
#include <string>
#include <string_view>

namespace engine {

// A moment split into the parts people read; month and day from 1, weekday 0 is Sunday.
struct CalendarTime {
    int Year = 1970, Month = 1, Day = 1, Hour = 0, Minute = 0, Second = 0, Millisecond = 0, Weekday = 4;
};

CalendarTime ToUtc(int64_t unixMilliseconds);
CalendarTime ToLocal(int64_t unixMilliseconds); // by the time zone of this machine
int64_t FromUtc(const CalendarTime& time); // unix milliseconds
int64_t FromLocal(const CalendarTime& time);

// "dd.MM.yyyy HH:mm": d dd M MM yy yyyy H HH h hh m mm s ss tt; quoted text and everything else stands as it
// is.
std::string FormatDate(const CalendarTime& time, std::string_view pattern);

}
