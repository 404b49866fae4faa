#pragma once

#include <gtest/gtest.h>

#include <cstdlib>
#include <filesystem>

namespace test {

// An empty folder of its own, gone at the end.
class TemporaryFolder {
public:
    TemporaryFolder()
    {
        std::string name = testing::TempDir() + "touchline-XXXXXX";
        _path = mkdtemp(name.data());
    }
    ~TemporaryFolder() { std::filesystem::remove_all(_path); }
    TemporaryFolder(const TemporaryFolder&) = delete;
    TemporaryFolder& operator=(const TemporaryFolder&) = delete;

    const std::filesystem::path& Path() const { return _path; }
    std::filesystem::path operator/(const std::filesystem::path& file) const { return _path / file; }

private:
    std::filesystem::path _path;
};

}
