#include "server/LogFile.h"

#include "engine/base/Calendar.h"
#include "engine/base/Clock.h"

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
    for (const char letter : text.substr(0, kMaxEntry)) {
        if (letter == '\n')
            line += "\n    ";
        else if (static_cast<unsigned char>(letter) >= ' ') // nothing that could command a terminal
            line += letter;
    }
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
