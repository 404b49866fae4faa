/*
 * Supplies the system's clock and keeps, for each thread, a pointer to the clock in force. Elapsed
 * time comes from the steady clock, so setting the calendar does not disturb it.
 */
#include "engine/base/Clock.h"

#include <chrono>
#include <thread>
#include <utility>

namespace engine {
namespace {

class SystemClock final : public Clock {
public:
    double Seconds() override
    {
        return std::chrono::duration<double>(std::chrono::steady_clock::now().time_since_epoch()).count();
    }

    int64_t UnixMilliseconds() override
    {
        const auto now = std::chrono::system_clock::now().time_since_epoch();
        return std::chrono::floor<std::chrono::milliseconds>(now).count();
    }

    void Sleep(double seconds) override
    {
        if (seconds > 0)
            std::this_thread::sleep_for(std::chrono::duration<double>(seconds));
    }
};

SystemClock systemClock;
thread_local Clock* current = &systemClock;

}

Clock& Clock::Current() { return *current; }

ClockScope::ClockScope(Clock& clock)
    : _before(std::exchange(current, &clock))
{
}

// Nested scopes must end in reverse order on the thread that made them, or the wrong clock is put
// back.
ClockScope::~ClockScope() { current = _before; }

}
