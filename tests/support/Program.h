#pragma once

#include "engine/base/Clock.h"
#include "engine/base/Log.h"
#include "engine/scene/Prefab.h"
#include "engine/scene/Runtime.h"

#include <string>
#include <string_view>
#include <vector>

namespace test {

// Keeps what is logged while it lives, and fails the test for errors that it did not ask for.
class LogWatch {
public:
    LogWatch();
    ~LogWatch();

    // The texts of errors, asserts and exceptions so far; from now on they are expected.
    std::vector<std::string> TakeErrors();
    const std::vector<engine::LogEntry>& Entries() const { return _entries; }

private:
    std::vector<engine::LogEntry> _entries;
    std::vector<std::string> _errors;
    engine::Subscription _subscription;
};

// A running program whose clock is turned by hand. Nothing may be logged as an error, unless the test takes
// it.
class Program {
public:
    engine::ManualClock Clock;
    engine::ClockScope Scope{Clock};
    LogWatch Log;
    engine::Runtime Runtime{Clock};

    // Adds a scene from a prefab text.
    engine::Object& Add(std::string_view prefab);
    void Frames(int count, double seconds = 0.02);
};

}
