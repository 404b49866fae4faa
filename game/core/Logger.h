#pragma once

#include "engine/base/Enum.h"
#include "engine/base/Event.h"

#include <string>

namespace core {

NAMED_ENUM(LogLevel, Trace, Log, Warning, Error)

// The log for the game's developers. It is written only where somebody listens: development runs write all of
// it, and a player's game its warnings and errors. Texts begin with their area in brackets: "[Cache] ...".
class Logger {
public:
    static void Log(const std::string& message, LogLevel level);
    static engine::Event<const std::string&, LogLevel>& LoggingMessage(); // of this thread

    // These two mark a stretch of work for a tool that measures. Its handlers get the name, which is empty at
    // the end, and the level Error.
    static void BeginSample(const std::string& name) { BeginSampleHandler()(name, LogLevel::Error); }
    static void EndSample() { EndSampleHandler()("", LogLevel::Error); }
    static engine::Event<const std::string&, LogLevel>& BeginSampleHandler(); // of this thread
    static engine::Event<const std::string&, LogLevel>& EndSampleHandler();

    // Logs the milliseconds since the last TimeLog or ResetTime, and the nanoseconds since the last TimeLog.
    static void TimeLog(const std::string& tag);
    static void ResetTime();
};

// Passes every entry on to the engine's log while the subscription lasts.
[[nodiscard]] engine::Subscription WriteLogToConsole();

// Passes warnings and errors on as warnings while the subscription lasts. They are then written, but neither
// shown to the player nor counted towards the end of the game.
[[nodiscard]] engine::Subscription WriteFaultsToConsole();

}
