#include "devtools/pages/MemoryData.h"

#include "engine/base/Calendar.h"
#include "engine/base/Files.h"
#include "engine/base/Log.h"
#include "engine/base/Memory.h"
#include "engine/base/Text.h"

#include <fmt/format.h>

#include <algorithm>
#include <tuple>

namespace devtools {
namespace {

const RegisteredPage<MemoryData> kPage(PagePlace::Memory);

}

MemoryData::MemoryData()
    : AbstractDebugMode("MemoryData", "Print memorydump and see allocated memory", 0)
{
}

void MemoryData::PrintScrollViewContent()
{
    overlay::Label("Scene: " + Scene, LABEL_STYLE);
    overlay::Label("Total: " + std::to_string(Total), LABEL_STYLE);
    overlay::Label(_dataString, LABEL_STYLE);
    if (WideButton("Sample"))
        RefreshData("default");
    if (WideButton("Dump"))
        DumpData("default");
}

void MemoryData::RefreshData(const std::string& sceneName)
{
    engine::Log(engine::LogKind::Log, "refresh!");
    const std::vector<MemoryDataSet> sets = FindEngineObjects();
    Scene = sceneName;
    Total = static_cast<int>(sets.size());
    OldTypeCount = std::exchange(TypeCount, {});
    for (const MemoryDataSet& set : sets)
        ++TypeCount[set.Type];

    _dataString.clear();
    for (const auto& [type, count] : TypeCount) {
        _dataString += fmt::format("{:04}\t{}", count, engine::NameOf(type));
        if (const auto old = OldTypeCount.find(type); old != OldTypeCount.end() && old->second != count)
            _dataString += fmt::format("\t{}", count - old->second);
        _dataString += "\n";
    }
}

void MemoryData::DumpData(const std::string& sceneName)
{
    Clear();
    Scene = sceneName;
    std::vector<MemoryDataSet> sets = FindEngineObjects();
    for (const MemoryDataSet& set : sets) {
        ++TypeCount[set.Type];
        TypeMemory[set.Type] += set.Size;
        ++Total;
        TotalMem += set.Size;
    }
    std::ranges::sort(sets, [](const MemoryDataSet& a, const MemoryDataSet& b) {
        return std::tie(b.Size, b.Name) < std::tie(a.Size, a.Name);
    });
    std::filesystem::create_directories(GetDumpPath());
    if (!engine::WriteFile(GetFilename(sceneName), Report(sets)))
        throw engine::Error("the dump could not be written to " + GetDumpPath().string());
    engine::Log(engine::LogKind::Log, "Dump created!");
}

std::string MemoryData::Report(const std::vector<MemoryDataSet>& sorted) const
{
    std::string report = fmt::format("{}\n--\n\n{}\t{}\t Total\n", Scene, GetTotalMemString(), Total);
    for (const auto& [type, count] : TypeCount)
        report += fmt::format(
            "{}\t{}\t{}\t{}\n", GetMemString(type), GetPercentString(type), count, engine::NameOf(type));
    const engine::Memory memory = engine::Memory::Now();
    report += fmt::format(
        "\nHeap used:\t{}\nHeap size:\t{}\n\n", GetMemString(memory.HeapUsed), GetMemString(memory.HeapSize));
    for (const auto& [type, bytes] : TypeMemory) {
        report += fmt::format("#### {} ####\n", engine::NameOf(type));
        for (const MemoryDataSet& set : sorted) {
            if (set.Type == type) {
                report += fmt::format("{}\t{}\t{}\t{}\n", GetMemString(set.Size),
                    GetPercentString(static_cast<double>(set.Size), static_cast<double>(bytes)), set.TypeName,
                    set.Name.empty() ? "-" : set.Name);
            }
        }
        report += "\n";
    }
    return report;
}

void MemoryData::Clear()
{
    Scene.clear();
    Total = 0;
    TotalMem = 0;
    TypeCount.clear();
    TypeMemory.clear();
}

std::string MemoryData::GetMemString(int64_t value)
{
    constexpr int kKilo = 1024, kMega = kKilo * kKilo;
    if (value >= kMega)
        return fmt::format("{:.3f} mb", static_cast<double>(value) / kMega);
    return value >= kKilo ? fmt::format("{:.3f} kb", static_cast<double>(value) / kKilo)
                          : fmt::format("{} b", value);
}

std::string MemoryData::GetPercentString(double value, double max)
{
    return fmt::format("{:.2f}%", max == 0 ? 0 : value / max * 100);
}

std::string MemoryData::GetPercentString(MemoryDataType type) const
{
    return GetPercentString(static_cast<double>(BytesOf(type)), static_cast<double>(TotalMem));
}

int64_t MemoryData::BytesOf(MemoryDataType type) const
{
    const auto found = TypeMemory.find(type);
    return found == TypeMemory.end() ? 0 : found->second;
}

std::filesystem::path MemoryData::GetDumpPath() { return engine::DataFolder() / "memdump"; }

std::filesystem::path MemoryData::GetFilename(const std::string& scene)
{
    const engine::CalendarTime now = engine::ToLocal(engine::Clock::Current().UnixMilliseconds());
    std::string name = fmt::format("{:02}-{:02}-{:02}-{:02}-{:02}-{:02}", now.Year, now.Month, now.Day,
        now.Hour, now.Minute, now.Second);
    if (!scene.empty())
        name += " " + engine::ReplaceAll(engine::ReplaceAll(scene, "scenes_", ""), "/", "_");
    return GetDumpPath() / (name + ".log");
}

}
