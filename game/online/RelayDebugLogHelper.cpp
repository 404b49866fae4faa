/*
 * Gathers the last lines of two logs, the engine's and the game's own, cleans and shortens them,
 * and sends them to the server as one report on demand. Both subscriptions end in HandleLog, which
 * fills one list that the whole process shares; DumpLogToServer joins that list into a text and
 * empties it. Without a living subscription from RegisterForLogs no line arrives by itself, so a
 * dump may then hold nothing but its heading.
 */
#include "online/RelayDebugLogHelper.h"

#include "core/ErrorLogger.h"

#include <fmt/format.h>

#include <algorithm>
#include <array>
#include <memory>
#include <string_view>
#include <utility>

namespace online {
namespace {

using engine::LogKind;

// At 230 bytes each, 31 lines come to 7130 bytes of messages, before ToString puts the kind in
// front.
constexpr size_t kKeptLines = 31;
constexpr size_t kLongestLine = 230; // bytes, so that all lines fit into one report
constexpr size_t kShortestSecret = 32; // hexadecimal digits; ids have 24

std::deque<RelayDebugLogHelper::LogMessage> lastMessages;
bool isDumping = false;

std::string Harmless(std::string_view line)
{
    std::string kept;
    // Digits are taken a whole run at a time, since a secret is known by its length: a run of 24
    // stays, one of 32 becomes "(hidden)". The loop goes on past the limit, so that the cut below
    // can see whether a letter continues there.
    while (!line.empty() && kept.size() <= kLongestLine) {
        const size_t digits = std::min(line.find_first_not_of("0123456789abcdefABCDEF"), line.size());
        const size_t taken = std::max<size_t>(digits, 1);
        kept += digits >= kShortestSecret ? "(hidden)" : line.substr(0, taken);
        line.remove_prefix(taken);
    }
    size_t size = std::min(kept.size(), kLongestLine);
    while (size > 0 && (kept[size] & 0xc0) == 0x80) // It must not end inside a letter.
        --size;
    return kept.substr(0, size);
}

}

void LogRelay(const std::string& text, core::LogLevel level) { core::Logger::Log("[Relay] " + text, level); }

std::string RelayDebugLogHelper::LogMessage::ToString() const
{
    return fmt::format("[{}] {} \n", engine::NameOf(Type), Message);
}

engine::Subscription RelayDebugLogHelper::RegisterForLogs()
{
    lastMessages.clear();
    // The returned subscription holds the pair, so that ending the one ends both.
    const auto both = std::make_shared<std::array<engine::Subscription, 2>>();
    (*both)[0] =
        engine::OnLog().Subscribe([](const engine::LogEntry& entry) { HandleLog(entry.Text, entry.Kind); });
    (*both)[1] = core::Logger::LoggingMessage().Subscribe([](const std::string& text, core::LogLevel level) {
        const bool isError = level == core::LogLevel::Error;
        HandleLog(text,
            isError                                ? LogKind::Error
                : level == core::LogLevel::Warning ? LogKind::Warning
                                                   : LogKind::Log);
    });
    return engine::Subscription([both] { *both = {}; });
}

void RelayDebugLogHelper::HandleLog(const std::string& log, LogKind type)
{
    std::string line = Harmless(log);
    if (!lastMessages.empty() && lastMessages.back().Message == line)
        return; // A development run passes each line from one log on to the other.
    if (lastMessages.size() >= kKeptLines)
        lastMessages.pop_front();
    lastMessages.push_back({type, std::move(line)});
}

const std::deque<RelayDebugLogHelper::LogMessage>& RelayDebugLogHelper::LastMessages()
{
    return lastMessages;
}

void RelayDebugLogHelper::DumpLogToServer()
{
    // The flag stays set until the lines are gone, so a call from inside returns before it touches
    // the list.
    if (std::exchange(isDumping, true))
        return;
    engine::Guard([] {
        core::Logger::Log("[Relay Debug] Dumping Log to Server", core::LogLevel::Log);
        std::string text = "Log dump for debugging: \n";
        for (const LogMessage& message : lastMessages)
            text += message.ToString();
        core::EnsuredService<core::IErrorLogger>()->SendLogToServer(LogKind::Log, text);
    });
    lastMessages.clear();
    isDumping = false;
}

}
