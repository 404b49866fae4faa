/*
 * Passes reports on to a profiler and a load monitor that can be exchanged at run time. Reports
 * count only when IsRecording agrees, while reading and resetting the records work at any time. A
 * ProfilerScope remembers the profiler it pushed to and later pops from that one directly.
 */
#include "core/measuring/Profiler.h"

#include "core/measuring/DefaultLoadMonitor.h"
#include "core/measuring/DefaultProfiler.h"
#include "engine/scene/Runtime.h"

namespace core {
namespace {

engine::Ref<IProfiler> times = engine::MakeRef<DefaultProfiler>();
engine::Ref<ILoadMonitor> loads = engine::MakeRef<DefaultLoadMonitor>();

bool IsRecording()
{
    return Profiler::Enabled && (!Profiler::Filter || Profiler::Filter == std::this_thread::get_id());
}

double PopFrom(IProfiler& profiler)
{
    if (Profiler::OnPop)
        Profiler::OnPop();
    return profiler.Pop();
}

}

void Profiler::SetProfiler(const engine::Ref<IProfiler>& profiler) { times = profiler; }

void Profiler::SetLoadMonitor(const engine::Ref<ILoadMonitor>& loadMon) { loads = loadMon; }

void Profiler::Push(std::string_view tag)
{
    if (!IsRecording())
        return;
    if (OnPush)
        OnPush(tag);
    times->Push(tag);
}

// A tag pushed by hand must be popped while this thread is still being recorded; otherwise it
// stays open and later tags land inside it.
double Profiler::Pop() { return IsRecording() ? PopFrom(*times) : -1; }

void Profiler::StartUse(const std::string& tag)
{
    if (IsRecording())
        loads->StartUse(tag);
}

void Profiler::StopUse(const std::string& tag)
{
    if (IsRecording())
        loads->StopUse(tag);
}

void Profiler::Watch(const std::string& tag)
{
    if (IsRecording())
        loads->Watch(tag);
}

void Profiler::Unwatch(const std::string& tag)
{
    if (IsRecording())
        loads->Unwatch(tag);
}

std::vector<ProfileRecord> Profiler::TimeRecords() { return times->Records(); }

std::vector<LoadRecord> Profiler::LoadRecords() { return loads->Records(); }

void Profiler::ResetAll() { times->ResetAll(); }

void ProfilerScope::Open(std::string_view tag)
{
    // Push does not tell whether it recorded anything, so the test is made here too. Without it
    // the destructor would pop a tag that was never pushed.
    if (!IsRecording())
        return;
    Profiler::Push(tag);
    _pushedTo = times;
}

// Goes past IsRecording, so the tag is closed even when recording was switched off inside the
// scope.
void ProfilerScope::Close() { PopFrom(*_pushedTo); }

// The shared pointer keeps the callback copyable, which a ProfilerScope is not.
engine::Subscription ProfileFrames(engine::Runtime& runtime)
{
    // Making the next scope ends the one before.
    return runtime.OnPhase(engine::Phase::Input,
        [frame = std::make_shared<std::optional<ProfilerScope>>()] { frame->emplace("Frame"); });
}

}
