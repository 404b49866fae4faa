/*
 * Follows an animation player and fires the events whose frames it reaches. All events of the
 * actor stand in one list sorted by frame, and _next marks how far the current animation has come.
 * AnimationUpdated moves it forward, AnimationChanged rewinds or empties the rest, and Fire drops
 * what belongs to other animations.
 */
#include "animation/events/AnimationEventProvider.h"

#include <algorithm>
#include <utility>

namespace animation {

AnimationEventProvider::AnimationEventProvider(AnimationPlayer& player, AnimationEventsConfig events)
    : _events(std::move(events))
{
    // AnimationUpdated stops at the first event that is still to come and so needs this order.
    // Events on the same frame keep the order in which they were loaded.
    std::ranges::stable_sort(_events, {}, &AnimationEventConfig::Frame);
    if (!_events.empty())
        player.Watchers.Add(this);
}

void AnimationEventProvider::AnimationChanged(
    const AnimationPlayer&, const AutoAnimationAnimConfig* ended, const AutoAnimationAnimConfig*)
{
    // A call without an ended animation marks a fresh start, which is the only place where the
    // list is rewound.
    if (!ended) {
        _next = 0;
        return;
    }
    while (_next < _events.size()) {
        if (const AnimationEventConfig& event = _events[_next++]; event.Type == "detachment")
            Fire(event, *ended);
    }
}

// A listener that ends the animation also ends this loop.
void AnimationEventProvider::AnimationUpdated(const AnimationPlayer& player)
{
    const AutoAnimationAnimConfig& animation = *player.CurrentAnimation();
    // _next moves on before the event is fired, so a listener that causes a nested call finds it
    // already passed. With events at 5, 12 and 30, a step to frame 12 fires the first two.
    while (_next < _events.size() && _events[_next].Frame <= player.CurrentFrame())
        Fire(_events[_next++], animation);
}

void AnimationEventProvider::Fire(const AnimationEventConfig& event, const AutoAnimationAnimConfig& animation)
{
    // Both ends of the range count. For an animation from 10 to 40, an event at 5 is passed
    // without firing.
    const bool isWithin = event.Frame >= static_cast<float>(animation.StartFrame)
        && event.Frame <= static_cast<float>(animation.StopFrame);
    if (isWithin && event.IsReferencing(animation.Id))
        AnimationEvent.ForEach([&](auto& listener) { listener.OnAnimationEvent(event); });
}

}
