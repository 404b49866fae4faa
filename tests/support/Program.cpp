/*
 * Steps an engine runtime by a manual clock and turns unexpected log entries into test failures.
 * LogWatch gathers errors from the engine's log and from the game's own logger, and reports in its
 * destructor those that no test has taken.
 */
#include "support/Program.h"
#include "core/Logger.h"

#include <gtest/gtest.h>

#include <array>
#include <memory>

namespace test {

LogWatch::LogWatch()
{
    // Shared with the closing function below, so that one member can end both subscriptions.
    const auto both = std::make_shared<std::array<engine::Subscription, 2>>();
    (*both)[0] = engine::OnLog().Subscribe([this](const engine::LogEntry& entry) {
        _entries.push_back(entry);
        if (entry.Kind != engine::LogKind::Log && entry.Kind != engine::LogKind::Warning)
            _errors.push_back(entry.Text);
    });
    // The game passes over a subscriber that throws and over an unknown sound or effect. Only the developers'
    // log hears of them.
    (*both)[1] = core::Logger::LoggingMessage().Subscribe([this](const std::string& text, core::LogLevel) {
        if (text.starts_with("[Exception:r]Exception in MessageBus")
            || text.starts_with("[Sound] There is no") || text.starts_with("[Effects] There is no"))
            _errors.push_back(text);
    });
    _subscription = engine::Subscription([both] { *both = {}; });
}

LogWatch::~LogWatch()
{
    for (const std::string& error : _errors)
        ADD_FAILURE() << "logged as an error: " << error;
}

// Emptying the list is what keeps the destructor from reporting these errors; Entries still has
// them.
std::vector<std::string> LogWatch::TakeErrors() { return std::exchange(_errors, {}); }

engine::Object& Program::Add(std::string_view prefab)
{
    return engine::Instantiate(*engine::Prefab::Parse(prefab), Runtime.Root());
}

void Program::Frames(int count, double seconds)
{
    for (int i = 0; i < count; ++i) {
        // The clock goes first, so the step already sees the new time.
        Clock.Advance(seconds);
        Runtime.Step();
    }
}

}
