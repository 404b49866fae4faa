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
    std::string Stack; // Exceptions have one, with a line for each call.
};

// Writes one entry to standard error and tells `OnLog` of it. An entry written by a handler of `OnLog` is
// written, but not told.
void Log(LogKind kind, const std::string& text, const std::string& stack = {});

// Returns the event that tells of each entry; error reporting and tests listen to it. Each thread has its
// own, which tells of the entries of that thread.
Event<const LogEntry&>& OnLog();

// The frame barrier: runs one step; a throw ends only that step and is logged with its stack.
// Returns whether the step ran to its end.
bool Guard(const std::function<void()>& step);
// Logs the exception that is being handled. Call it inside a catch block.
void LogCurrentException();

}
