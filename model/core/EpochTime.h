#pragma once

#include "model/core/DateTime.h"

namespace core {

// A moment such as the end of an offer, by the device's clock. It is compared with a current time that stands
// still for a second, so that all countdowns of a frame agree. In JSON it is unix seconds by the server's
// clock, which reading corrects. It may be none; asking such a one for anything throws NullReference.
class EpochTime {
public:
    EpochTime() = default;
    explicit EpochTime(int64_t unixSeconds)
        : _time(Clocks::FromUnixTime(unixSeconds))
    {
    }

    static EpochTime NOW();
    static void UpdateNow(); // The frame loop calls this once a second.
    static EpochTime FromDelta(int64_t deltaSeconds); // Counts from the clock itself, not from NOW.

    explicit operator bool() const { return static_cast<bool>(_time); }
    core::DateTime DateTime() const;
    int64_t ToLong() const { return Clocks::ToUnixTime(DateTime()); }
    int64_t GetRemainingSeconds() const; // 0 once it is past
    bool isPast() const; // stays true, even when the clock is set back

    void Add(std::chrono::milliseconds span);
    void Add(double seconds);
    void Subtract(std::chrono::milliseconds span); // what was past stays past

    bool operator==(const EpochTime& other) const { return _time == other._time; }
    auto operator<=>(const EpochTime& other) const { return DateTime() <=> other.DateTime(); }
    friend double operator-(const EpochTime& a, const EpochTime& b); // seconds

private:
    core::DateTime _time;
    mutable bool _isPast = false;
};

}

template <>
struct engine::Form<core::EpochTime> {
    static bool Read(const JsonValue& json, core::EpochTime& time);
    static void Write(JsonWriter& json, const core::EpochTime& time);
};
