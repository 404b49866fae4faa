/*
 * Writes log entries to standard error and then tells the current thread's handlers, with a
 * thread-local flag that keeps entries logged by those handlers from being told again, and sends
 * caught exceptions down the same path.
 */
#include "engine/base/Log.h"

#include "engine/base/Errors.h"

#include <cstdio>

namespace engine {
namespace {

thread_local bool telling = false;

struct Hook {
    ~Hook() { telling = true; } // what is logged while the thread ends is written only
    Event<const LogEntry&> event;
};

void Write(const LogEntry& entry)
{
    std::string lines = NameOf(entry.Kind) + ": " + entry.Text + "\n" + entry.Stack;
    if (lines.back() != '\n')
        lines += '\n';
    std::fwrite(lines.data(), 1, lines.size(), stderr); // in one piece, since other threads write too
}

}

void Log(LogKind kind, const std::string& text, const std::string& stack)
{
    const LogEntry entry{kind, text, stack};
    Write(entry);
    if (telling)
        return;
    telling = true;
    // If a handler throws, Guard logs that while telling is still true, so the entry is only
    // written, and the flag is still cleared afterwards.
    Guard([&] { OnLog()(entry); });
    telling = false;
}

Event<const LogEntry&>& OnLog()
{
    static thread_local Hook hook;
    return hook.event;
}

bool Guard(const std::function<void()>& step)
{
    try {
        step();
        return true;
    } catch (...) {
        LogCurrentException();
        return false;
    }
}

void LogCurrentException()
{
    try {
        Log(LogKind::Exception, DescribeCurrentException(), StackOfCurrentException());
    } catch (...) {
        std::fputs("Exception: no memory left to describe it\n", stderr);
    }
}

}
