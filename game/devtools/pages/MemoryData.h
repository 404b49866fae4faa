#pragma once

#include "devtools/pages/MemoryDataSet.h"
#include "devtools/view/AbstractDebugMode.h"

#include <filesystem>
#include <map>

namespace devtools {

// The page that counts what the engine holds, and writes all of it with its sizes into a file.
class MemoryData final : public AbstractDebugMode {
public:
    MemoryData();

    // These tell of the last sample or dump. Only a dump measures sizes.
    std::string Scene;
    int Total = 0;
    int64_t TotalMem = 0;
    std::map<MemoryDataType, int> OldTypeCount, TypeCount;
    std::map<MemoryDataType, int64_t> TypeMemory;

    void RefreshData(const std::string& sceneName);
    void DumpData(const std::string& sceneName); // Throws when the file cannot be written.
    void Clear();

    static std::string GetMemString(int64_t value);
    static std::string GetPercentString(double value, double max);
    std::string GetMemString(MemoryDataType type) const { return GetMemString(BytesOf(type)); }
    std::string GetPercentString(MemoryDataType type) const;
    std::string GetTotalMemString() const { return GetMemString(TotalMem); }

    static std::filesystem::path GetDumpPath();
    static std::filesystem::path GetFilename(const std::string& scene); // It always lies in that folder.

private:
    void PrintScrollViewContent() override;
    int64_t BytesOf(MemoryDataType type) const;
    std::string Report(const std::vector<MemoryDataSet>& sorted) const;

    std::string _dataString;
};

}
