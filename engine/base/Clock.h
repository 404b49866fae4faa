#pragma once

#include <atomic>
#include <cmath>
#include <cstdint>

namespace engine {

// The only source of time: real seconds since some fixed moment, and the calendar.
class Clock {
public:
    virtual ~Clock() = default;

    virtual double Seconds() = 0; // real time, never runs backwards
    virtual int64_t UnixMilliseconds() = 0; // calendar time, UTC
    virtual void Sleep(double seconds) = 0;

    // Returns the clock of this thread, which is the system's unless a ClockScope names another.
    static Clock& Current();
};

// While it lives, its clock is the current one of this thread.
class ClockScope {
public:
    explicit ClockScope(Clock& clock);
    ~ClockScope();
    ClockScope(const ClockScope&) = delete;
    ClockScope& operator=(const ClockScope&) = delete;

private:
    Clock* _before;
};

// A clock turned by hand. Sleeping turns it. One thread turns it, and any thread may read it.
class ManualClock : public Clock {
public:
    double Seconds() override { return _seconds; }
    int64_t UnixMilliseconds() override { return _start + std::llround(_seconds * 1000); }
    void Sleep(double seconds) override { _seconds += seconds; }

    void Advance(double seconds) { _seconds += seconds; }
    void SetUnixSeconds(int64_t now) { _start = now * 1000 - std::llround(_seconds * 1000); }

private:
    std::atomic<double> _seconds = 0;
    std::atomic<int64_t> _start = 1'800'000'000'000;
};

}
