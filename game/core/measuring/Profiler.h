#pragma once

#include "engine/base/Event.h"
#include "engine/base/Ref.h"

#include <functional>
#include <optional>
#include <string>
#include <string_view>
#include <thread>
#include <vector>

namespace engine {
class Runtime;
}

namespace core {

// How long one tag was open, in microseconds.
struct ProfileRecord {
    bool Fresh = false; // It was pushed since the tag around it was.
    int Depth = 0;
    std::string Tag; // The whole path, such as "ROOT/Frame/Agents".
    double Last = 0, Peak = 0, Average = 0;
};

// Which share of the watched time something was in use, from 0 to 1.
struct LoadRecord {
    std::string Tag;
    double Last = 0, Peak = 0, Average = 0;
};

// Measures tags that are nested in each other.
class IProfiler {
public:
    virtual ~IProfiler() = default;
    virtual double Pop() = 0; // Returns the tag's microseconds, or -1 when no tag is open.
    virtual void Push(std::string_view tag) = 0;
    virtual std::vector<ProfileRecord> Records() const = 0; // Each tag is followed by those inside it.
    virtual void ResetAll() = 0;
};

// Measures how much of a window of time something is in use. Uses may overlap.
class ILoadMonitor {
public:
    virtual ~ILoadMonitor() = default;
    virtual void StartUse(const std::string& tag) = 0;
    virtual void StopUse(const std::string& tag) = 0;
    virtual void Watch(const std::string& tag) = 0; // Closes the window before, and opens the next.
    virtual void Unwatch(const std::string& tag) = 0;
    virtual std::vector<LoadRecord> Records() const = 0;
    virtual void ResetAll() = 0;
};

// Where the game reports its times and loads. It records only while it is enabled, and reads engine::Clock.
// Nothing here is synchronised: where several threads report, `Filter` must name the one that counts.
class Profiler {
public:
    static inline bool Enabled = false;
    static inline std::optional<std::thread::id> Filter;
    // These are called before each push and pop that is recorded.
    static inline std::function<void(std::string_view)> OnPush;
    static inline std::function<void()> OnPop;

    static void SetProfiler(const engine::Ref<IProfiler>& profiler);
    static void SetLoadMonitor(const engine::Ref<ILoadMonitor>& loadMon);

    static void Push(std::string_view tag); // A ProfilerScope also pops it.
    static double Pop(); // Returns -1 when nothing is recorded.

    static void StartUse(const std::string& tag);
    static void StopUse(const std::string& tag);
    static void Watch(const std::string& tag);
    static void Unwatch(const std::string& tag);

    static std::vector<ProfileRecord> TimeRecords();
    static std::vector<LoadRecord> LoadRecords();
    static void ResetAll(); // The loads keep their records.
};

// Measures the block in which it lives: `const core::ProfilerScope measured("Agents");`. It pops only what it
// has pushed, so the profiler may be switched or replaced meanwhile.
class ProfilerScope {
public:
    explicit ProfilerScope(std::string_view tag)
    {
        if (Profiler::Enabled)
            Open(tag);
    }
    ~ProfilerScope()
    {
        if (_pushedTo)
            Close();
    }
    ProfilerScope(const ProfilerScope&) = delete;
    ProfilerScope& operator=(const ProfilerScope&) = delete;

private:
    void Open(std::string_view tag);
    void Close();

    engine::Ref<IProfiler> _pushedTo;
};

// Keeps the tag "Frame" open from the beginning of each frame to that of the next, until the subscription
// ends. A push at the top forgets the other tags there, so all tags of the game lie inside this one.
[[nodiscard]] engine::Subscription ProfileFrames(engine::Runtime& runtime);

}
