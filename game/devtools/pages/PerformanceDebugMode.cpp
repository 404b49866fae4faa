#include "core/measuring/Profiler.h"
#include "devtools/view/AbstractDebugMode.h"
#include "engine/base/KeptAssets.h"
#include "engine/base/Memory.h"
#include "engine/base/OrderedMap.h"
#include "engine/movement/Clip.h"
#include "engine/sound/SoundClip.h"

#include <fmt/format.h>

namespace devtools {
namespace {

constexpr float kUpdateInterval = 1; // real seconds

std::string GetMegabyteString(int64_t bytes)
{
    return fmt::format("{:.2f} MB", static_cast<double>(bytes) / (1024 * 1024));
}

std::string GetKilobyteString(int64_t bytes)
{
    return fmt::format("{:.2f} KB", static_cast<double>(bytes) / 1024);
}

std::string GetProfileStatsString(const core::ProfileRecord& record)
{
    return fmt::format("{:.2f} ms {:.2f} ms", record.Average / 1000, record.Peak / 1000);
}

template <class Stats>
std::string LinesOf(const Stats& stats)
{
    std::string lines;
    for (const auto& [key, text] : stats)
        lines += key + ":\t" + text + "\n";
    return lines;
}

class PerformanceDebugMode final : public AbstractDebugMode {
public:
    PerformanceDebugMode()
        : AbstractDebugMode(
            "Performance", "Viewing this page allocates about 6 KB of memory in each frame.", 0)
    {
    }

private:
    void Show() override
    {
        AbstractDebugMode::Show();
        core::Profiler::Enabled = true;
    }

    void Hide() override
    {
        AbstractDebugMode::Hide();
        core::Profiler::Enabled = false;
    }

    void Update() override
    {
        ++_framesCount;
        _timeStep += engine::Runtime::Current().Time().RealDelta;
        if (_timeStep <= kUpdateInterval)
            return;
        const engine::Memory memory = engine::Memory::Now();
        const int64_t change = memory.HeapUsed - std::exchange(_lastHeapUsed, memory.HeapUsed);
        SetStat("FPS", std::to_string(_framesCount));
        SetStat("Alloc Total", GetMegabyteString(memory.Resident));
        SetStat("Alloc Reserved", GetMegabyteString(memory.Mapped));
        SetStat("Alloc Unused", GetMegabyteString(memory.Mapped - memory.Resident));
        SetStat("Heap Size", GetMegabyteString(memory.HeapSize));
        SetStat("Heap Used", GetMegabyteString(memory.HeapUsed));
        SetStat("Heap Change", GetMegabyteString(change));
        SetStat("Heap Change per Frame", GetKilobyteString(change / _framesCount));
        _profileStats.clear();
        for (const core::ProfileRecord& record : core::Profiler::TimeRecords())
            AddProfileStat(record.Tag, GetProfileStatsString(record));
        _timeStep = 0;
        _framesCount = 0;
    }

    void AddProfileStat(const std::string& key, const std::string& text)
    {
        _profileStats.emplace_back(key, text);
    }
    void SetStat(const std::string& key, const std::string& text) { _stats[key] = text; }

    // All other assets go by themselves when nobody holds them.
    static void UnloadUnusedAssets()
    {
        engine::UnloadUnused<engine::SoundClip>();
        engine::UnloadUnused<engine::Clip>();
        engine::Memory::Trim();
    }

    void PrintScrollViewContent() override
    {
        if (WideButton("Unload unused Assets"))
            UnloadUnusedAssets();
        overlay::Label(LinesOf(_stats) + "\n" + LinesOf(_profileStats), LABEL_STYLE);
    }

    float _timeStep = 0;
    int _framesCount = 0;
    int64_t _lastHeapUsed = 0;
    engine::OrderedMap<std::string, std::string> _stats;
    std::vector<std::pair<std::string, std::string>> _profileStats;
};

const RegisteredPage<PerformanceDebugMode> kPage(PagePlace::Performance);

}
}
