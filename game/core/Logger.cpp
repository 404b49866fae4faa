#include "core/Logger.h"

#include "engine/base/Clock.h"
#include "engine/base/Log.h"

#include <fmt/format.h>

#include <cmath>

namespace core {
namespace {

// Seconds of the clock. Their first use in a thread sets both to the present.
thread_local double lastTimelog = engine::Clock::Current().Seconds();
thread_local double lastTicks = lastTimelog;

engine::LogKind KindOf(LogLevel level)
{
    switch (level) {
    case LogLevel::Trace:
    case LogLevel::Log:
        break;
    case LogLevel::Warning:
        return engine::LogKind::Warning;
    case LogLevel::Error:
        return engine::LogKind::Error;
    }
    return engine::LogKind::Log;
}

}

void Logger::Log(const std::string& message, LogLevel level) { LoggingMessage()(message, level); }

engine::Event<const std::string&, LogLevel>& Logger::LoggingMessage()
{
    static thread_local engine::Event<const std::string&, LogLevel> event;
    return event;
}

engine::Event<const std::string&, LogLevel>& Logger::BeginSampleHandler()
{
    static thread_local engine::Event<const std::string&, LogLevel> event;
    return event;
}

engine::Event<const std::string&, LogLevel>& Logger::EndSampleHandler()
{
    static thread_local engine::Event<const std::string&, LogLevel> event;
    return event;
}

void Logger::TimeLog(const std::string& tag)
{
    const double timelog = lastTimelog, ticks = lastTicks;
    const double now = engine::Clock::Current().Seconds();
    Log(fmt::format(
            "{} took {:.0f}ms ; {:.0f} Ticks", tag, std::floor((now - timelog) * 1e3), (now - ticks) * 1e9),
        LogLevel::Log);
    ResetTime();
    lastTicks = lastTimelog;
}

void Logger::ResetTime() { lastTimelog = engine::Clock::Current().Seconds(); }

engine::Subscription WriteLogToConsole()
{
    return Logger::LoggingMessage().Subscribe(
        [](const std::string& message, LogLevel level) { engine::Log(KindOf(level), message); });
}

engine::Subscription WriteFaultsToConsole()
{
    return Logger::LoggingMessage().Subscribe([](const std::string& message, LogLevel level) {
        if (level >= LogLevel::Warning)
            engine::Log(engine::LogKind::Warning, message);
    });
}

}
