#pragma once

#include "engine/base/Values.h"

#include <chrono>
#include <compare>
#include <cstdint>
#include <optional>

namespace core {

// A moment of the calendar, UTC; none until it is set. In JSON unix seconds as they are.
struct DateTime {
    static constexpr int64_t kNone = -62'135'596'800'000; // the first day of year 1

    int64_t UnixMilliseconds = kNone;

    explicit operator bool() const { return UnixMilliseconds != kNone; }
    auto operator<=>(const DateTime&) const = default;
};

enum class CalendarDay { Local, Utc };

// The two clocks, the device's and the server's. What is static here belongs to one thread, because the game
// and its server share a process.
class Clocks {
public:
    // The device's clock minus the server's, measured whenever a reply tells the server's time.
    static inline thread_local std::chrono::milliseconds ClientServerTimeDiff{0};

    static void TakeOverServerTime(DateTime serverTime); // A reply without a time changes nothing.

    static int64_t GetTime(); // unix milliseconds by the device's clock
    static int64_t ToUnixTime(DateTime time); // whole seconds; a half goes to the even neighbour
    static DateTime FromUnixTime(int64_t seconds);
    static int64_t GetRemainingSeconds(DateTime time); // negative once it is past
    static bool DateEqualsToday(DateTime time, CalendarDay day);
};

// The unix seconds in a number or a text; none for anything else and for what no calendar holds.
std::optional<int64_t> ReadUnixTime(const engine::JsonValue& json);

// While it lives, times are read as they stand: for files that this device wrote itself.
class DeviceTimes {
public:
    DeviceTimes();
    ~DeviceTimes();
    DeviceTimes(const DeviceTimes&) = delete;
    DeviceTimes& operator=(const DeviceTimes&) = delete;

private:
    std::chrono::milliseconds _before;
};

}

template <>
struct engine::Form<core::DateTime> {
    static bool Read(const JsonValue& json, core::DateTime& time);
    static void Write(JsonWriter& json, const core::DateTime& time);
};
