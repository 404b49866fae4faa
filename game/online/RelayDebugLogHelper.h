#pragma once

#include "core/Logger.h"
#include "engine/base/Log.h"

#include <deque>
#include <string>

namespace online {

// Writes a line that begins with "[Relay] " into the developers' log.
void LogRelay(const std::string& text, core::LogLevel level = core::LogLevel::Log);

// Keeps the last lines of both logs, so that the server can be told what led to an error. It belongs to the
// game's thread.
class RelayDebugLogHelper {
public:
    struct LogMessage {
        engine::LogKind Type{};
        std::string Message;

        std::string ToString() const;
    };

    // Begins with no lines, and listens while the subscription lasts.
    [[nodiscard]] static engine::Subscription RegisterForLogs();
    // Keeps the beginning of the line, without anything that looks like a cookie or a login secret.
    static void HandleLog(const std::string& log, engine::LogKind type);
    static const std::deque<LogMessage>& LastMessages(); // the oldest first

    // Sends the lines and forgets them. An error inside it starts no second dump.
    static void DumpLogToServer();
};

}
