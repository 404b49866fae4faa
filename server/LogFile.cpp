/*
 * Appends entries to a log, each stamped with the UTC time and flushed at once. Write keeps count
 * of the bytes, starting from the size that Open finds, and sets a full file aside before the next
 * line goes out.
 */
#include "server/LogFile.h"

#include "engine/base/Calendar.h"
#include "engine/base/Clock.h"
#include "engine/base/Text.h"
#include "model/app/AccountChanges.h"

#include <string>

namespace server {

LogFile::LogFile(std::filesystem::path file)
    : _file(std::move(file))
{
    Open();
}

void LogFile::Open()
{
    std::error_code none;
    _stream = std::ofstream(_file, std::ios::app | std::ios::binary);
    _size = std::filesystem::file_size(_file, none);
}

void LogFile::Write(std::string_view text)
{
    const engine::CalendarTime now = engine::ToUtc(engine::Clock::Current().UnixMilliseconds());
    std::string line = engine::FormatDate(now, "yyyy-MM-dd HH:mm:ss ");
    // The limit applies before the indent: 8192 line breaks become 40960 bytes.
    std::u32string letters = engine::ToCodePoints(text.substr(0, kMaxEntry));
    // What is invisible could command the terminal of whoever reads the log.
    std::erase_if(letters, [](char32_t letter) { return letter != '\n' && app::IsInvisible(letter); });
    // Indented, a further line cannot pass for an entry of its own.
    line += engine::ReplaceAll(engine::ToUtf8(letters), "\n", "\n    ");
    line += '\n';
    if (_size + line.size() > kMaxBytes) {
        std::error_code none;
        _stream.close();
        std::filesystem::rename(_file, std::filesystem::path(_file) += ".old", none);
        Open();
    }
    _stream.clear(); // the disk may have room again
    _stream << line << std::flush;
    _size += line.size();
}

}
