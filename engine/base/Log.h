#pragma once

#include "engine/base/Enum.h"
#include "engine/base/Event.h"

#include <functional>
#include <string>

namespace engine {

NAMED_ENUM(LogKind, Error, Assert, Warning, Log, Exception)

struct LogEntry {
    LogKind Kind = LogKind::Log;
    std::string Text;
    std::string Stack; // a line a call, for exceptions
};

// Writes one entry to standard error and tells `OnLog` of it. An entry written by a handler of `OnLog` is
// written, but not told.
void Log(LogKind kind, const std::string& text, const std::string& stack = {});

// What error reporting, the console page and tests hang on. Each thread has its own, told of what that thread
// logs.
Event<const LogEntry&>& OnLog();

// The frame barrier: runs one step; a throw ends only that step and is logged with its stack.
// Returns whether the step ran to its end.
bool Guard(const std::function<void()>& step);
// For use inside a catch block.
void LogCurrentException();

}
