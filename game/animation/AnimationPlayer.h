#pragma once

#include "animation/AutoAnimationConfig.h"
#include "animation/Listeners.h"
#include "engine/base/Enum.h"

#include <cstdint>
#include <functional>
#include <vector>

namespace animation {

NAMED_ENUM(AnimationResult, Success, Aborted, Failed)

// Hears the outcome of a request exactly once. It may make new requests.
using AnimationCompleteCallback = std::function<void(AnimationResult)>;

// What a player tells the controller that feeds it.
class IAnimationPlaybackContext {
public:
    virtual ~IAnimationPlaybackContext() = default;
    virtual void AnimationDone(const AutoAnimationAnimConfig& animation) = 0;
};

// What the frames of an animation do with the ball.
class IBallFrameListener {
public:
    virtual ~IBallFrameListener() = default;
    virtual void AttachBallToEntity() = 0;
    virtual void DetachBallFromEntity() = 0;
};

class AnimationPlayer;

// Hears what a player plays. It must be an engine::Living, and it may make requests.
class IAnimationPlayerListener {
public:
    virtual ~IAnimationPlayerListener() = default;
    // One of the two is null: an animation has started, or it has ended in any way.
    virtual void AnimationChanged(const AnimationPlayer& player, const AutoAnimationAnimConfig* ended,
        const AutoAnimationAnimConfig* started) = 0;
    // The current animation has gone on by a step. The last step is told too.
    virtual void AnimationUpdated(const AnimationPlayer& player) = 0;
};

// Plays an actor's animations one after the other by counting fixed steps. It knows neither clips nor models,
// so it does the same with and without a picture.
class AnimationPlayer {
public:
    explicit AnimationPlayer(IAnimationPlaybackContext& context)
        : _context(context)
    {
    }

    Listeners<IAnimationPlayerListener> Watchers;

    // Both return null when there is none.
    const AutoAnimationAnimConfig* CurrentAnimation() const { return _current.Config; }
    const AutoAnimationAnimConfig* PendingAnimation() const;
    // Returns whether nothing waits behind the current animation, so that an idle one may be added.
    bool InputRequired() const { return _queue.empty(); }
    // Returns whether a new request may cut the current animation short.
    bool IsInterruptible() const;
    // Returns a number that grows whenever an animation starts, also the same one again, or jumps.
    uint32_t StartCount() const { return _startCount; }
    // Returns the frame that the current animation has reached. It begins one before its first.
    float CurrentFrame() const { return static_cast<float>(_currentFrame) / kStepsPerFrame; }
    // Returns that frame as a share of the last one, and 0 while nothing plays.
    float NormalizedTime() const;
    // Puts the current animation on that frame.
    void SyncronizeNormalizedTime(float currentMasterFrame);

    // The animation must outlive the player.
    void Enqueue(const AutoAnimationAnimConfig& animation, AnimationCompleteCallback callback);
    void ClearPendingAnimations(); // Their requesters hear Aborted.
    void CompleteCurrentAnimation(); // Its requester hears Success.
    void AbortAll(); // All requesters hear Aborted.
    void Reset(); // Forgets everything and tells no requester.

    // Goes on by one fixed step. The listener may be null.
    void Step(IBallFrameListener* ball);

private:
    struct Item {
        const AutoAnimationAnimConfig* Config = nullptr;
        AnimationCompleteCallback Callback;
    };

    void StartNextAnimation();
    Item TakeNext();
    Item EndCurrent();

    IAnimationPlaybackContext& _context;
    std::vector<Item> _queue;
    Item _current;
    bool _isCompleting = false;
    int _currentFrame = -1; // Counted in fixed steps.
    uint32_t _startCount = 0;
};

}
