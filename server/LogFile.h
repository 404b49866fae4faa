#pragma once

#include <filesystem>
#include <fstream>
#include <string_view>

namespace server {

// A log of the server: what went wrong here, or what players' games reported. It never grows beyond two
// files of this size, the second of which holds older lines.
class LogFile {
public:
    static constexpr size_t kMaxBytes = 1 << 20;
    static constexpr size_t kMaxEntry = 8 << 10;

    explicit LogFile(std::filesystem::path file);

    void Write(std::string_view text);

private:
    void Open();

    std::filesystem::path _file;
    std::ofstream _stream;
    size_t _size = 0;
};

}
