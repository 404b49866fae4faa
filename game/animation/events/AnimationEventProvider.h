#pragma once

#include "animation/AnimationPlayer.h"
#include "animation/events/AnimationEventConfig.h"

namespace animation {

// It must be an engine::Living.
class IAnimationEventListener {
public:
    virtual ~IAnimationEventListener() = default;
    virtual void OnAnimationEvent(const AnimationEventConfig& animationEvent) = 0;
};

// Fires the events of what a player plays, with or without a model. Each fires once, in the step in which the
// player reaches its frame; one before the first or beyond the last frame never does. When an animation is
// cut short, its remaining events of the type "detachment" fire, so that no prop stays in a hand.
class AnimationEventProvider final : public engine::Living, public IAnimationPlayerListener {
public:
    AnimationEventProvider(AnimationPlayer& player, AnimationEventsConfig events);

    Listeners<IAnimationEventListener> AnimationEvent;

private:
    void AnimationChanged(const AnimationPlayer& player, const AutoAnimationAnimConfig* ended,
        const AutoAnimationAnimConfig* started) override;
    void AnimationUpdated(const AnimationPlayer& player) override;
    void Fire(const AnimationEventConfig& event, const AutoAnimationAnimConfig& animation);

    AnimationEventsConfig _events; // by frame
    size_t _next = 0; // The current animation has passed those before this one.
};

}
