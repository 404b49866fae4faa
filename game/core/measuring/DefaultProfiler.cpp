/*
 * Times nested tags with a stack and files the results in a tree. Push finds or makes the node for
 * the full path, links it under the innermost open node and starts its clock; Pop stops the clock
 * of the last one pushed. Map, tree and stack share the nodes, so an open one survives ResetAll.
 */
#include "core/measuring/DefaultProfiler.h"

#include "engine/base/Clock.h"

#include <fmt/format.h>

namespace core {

void DefaultProfiler::Accu::MarkStale()
{
    Fresh = false;
    for (const auto& child : Children)
        child->MarkStale();
}

void DefaultProfiler::Accu::ListChildren(int depth, std::vector<ProfileRecord>& records) const
{
    for (const auto& child : Children) {
        const SeriesMeter& times = child->Times;
        records.push_back({child->Fresh, depth, child->Tag, times.Last, times.Peak, times.Average()});
        child->ListChildren(depth + 1, records);
    }
}

void DefaultProfiler::Push(std::string_view tag)
{
    if (_open.empty())
        _root.Children.clear();
    Accu& parent = _open.empty() ? _root : *_open.back();

    // The key is the whole path, such as ROOT/Frame, so equal tags under different parents keep
    // separate figures.
    engine::Ref<Accu>& accu = _accus[_fullTag.assign(parent.Tag).append("/").append(tag)];
    if (!accu)
        accu = engine::MakeRef<Accu>(Accu{.Tag = _fullTag});
    // After ResetAll the new node takes the place of the forgotten one.
    const auto listed =
        std::ranges::find_if(parent.Children, [&](const auto& child) { return child->Tag == _fullTag; });
    if (listed == parent.Children.end())
        parent.Children.push_back(accu);
    else
        *listed = accu;

    // This clears the marks of the whole subtree: a child that is not pushed again stays listed
    // with its old figures, but not as fresh.
    accu->MarkStale();
    accu->Fresh = true;
    _open.push_back(accu);
    // Read last, so that the work of Push itself is not measured.
    accu->StartSeconds = engine::Clock::Current().Seconds();
}

double DefaultProfiler::Pop()
{
    if (_open.empty())
        return -1;
    Accu& accu = *_open.back();
    const double microseconds = (engine::Clock::Current().Seconds() - accu.StartSeconds) * 1e6;
    ++accu.Times.Frames;
    accu.Times.Add(microseconds);
    _open.pop_back();
    return microseconds;
}

std::vector<ProfileRecord> DefaultProfiler::Records() const
{
    std::vector<ProfileRecord> records;
    _root.ListChildren(0, records);
    return records;
}

std::string DefaultProfiler::MicrosecsToString(int64_t microsecs)
{
    // The minus sign takes one place of the width: -1234 becomes -001234 and then -001 234.
    std::string text = fmt::format("{:0{}}", microsecs, microsecs < 0 ? 7 : 6);
    return text.insert(text.size() - 3, " ");
}

}
