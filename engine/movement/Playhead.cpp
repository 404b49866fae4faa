/*
 * Keeps the place of a clip as a number of its lengths and finds the events passed on the way. Set
 * and Advance move the place, and TakeDue then brings the mark of called events up to it.
 */
#include "engine/movement/Playhead.h"

#include "engine/base/Log.h"
#include "engine/scene/Operations.h"

#include <algorithm>
#include <cmath>

namespace engine {
namespace {

constexpr double kAccuracy = 1e-6; // frames do not sum up exactly

}

void Playhead::Set(double place)
{
    _place = place;
    _called = place - kAccuracy;
}

void Playhead::Advance(double lengths)
{
    _place += lengths;
    // Ten steps of 0.1 sum up to slightly less than 1, and without this IsAtEndOf would miss the
    // end.
    if (std::abs(_place - std::round(_place)) < kAccuracy)
        _place = std::round(_place);
}

float Playhead::SecondsIn(const Clip& clip) const
{
    const double part = clip.Loops ? _place - std::floor(_place) : std::clamp(_place, 0.0, 1.0);
    return static_cast<float>(part * clip.Length);
}

std::vector<Clip::Event> Playhead::TakeDue(const Clip& clip)
{
    std::vector<Clip::Event> due;
    // The new upper bound is the next call's lower one, which is left out there, so no event comes
    // twice.
    const double from = std::exchange(_called, _place + kAccuracy);
    const double last = clip.Loops ? std::floor(_place) : 0;
    // From 0.9 to 2.1 a looping clip checks rounds 0, 1 and 2; an event at half its length is due
    // once, at 1.5.
    for (double round = clip.Loops ? std::max(std::floor(from), 0.0) : 0; round <= last; ++round) {
        for (const Clip::Event& event : clip.Events) {
            const double place = round + event.Time / clip.Length;
            if (place > from && place <= _called)
                due.push_back(event);
        }
    }
    return due;
}

void CallEvent(Object& object, const Clip::Event& event)
{
    std::vector<Handle<Component>> receivers; // the call may add and remove components
    for (const auto& component : object.Components()) {
        if (HasOperation(component->GetTable(), event.Operation))
            receivers.emplace_back(component.get());
    }
    if (receivers.empty())
        Log(LogKind::Error, object.Path() + " has no '" + event.Operation + "' for its clip to call");
    for (const Handle<Component>& receiver : receivers) {
        Binding binding;
        binding.Calls.push_back({receiver, event.Operation, event.Constant, event.HasConstant});
        Guard([&] { binding(); });
    }
}

}
