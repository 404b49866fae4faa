#pragma once

#include "animation/AutoAnimationConfig.h"
#include "engine/base/Enum.h"

#include <cstdint>
#include <deque>
#include <functional>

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

// Plays an actor's animations one after the other by counting fixed steps. It knows neither clips nor models,
// so it does the same with and without a picture.
class AnimationPlayer {
public:
    explicit AnimationPlayer(IAnimationPlaybackContext& context)
        : _context(context)
    {
    }

    // Both return null when there is none.
    const AutoAnimationAnimConfig* CurrentAnimation() const { return _current.Config; }
    const AutoAnimationAnimConfig* PendingAnimation() const;
    // Returns whether a new request may cut the current animation short.
    bool IsInterruptible() const;
    // Returns a number that grows whenever an animation starts, also the same one again.
    uint32_t StartCount() const { return _startCount; }

    // The animation must outlive the player.
    void Enqueue(const AutoAnimationAnimConfig& animation, AnimationCompleteCallback callback);
    void ClearPendingAnimations(); // Their requesters hear Aborted.
    void CompleteCurrentAnimation(); // Its requester hears Success.
    void AbortAll(); // All requesters hear Aborted.
    void Reset(); // Forgets everything and tells nobody.

    // Goes on by one fixed step. The listener may be null.
    void Step(IBallFrameListener* ball);

private:
    struct Item {
        const AutoAnimationAnimConfig* Config = nullptr;
        AnimationCompleteCallback Callback;
    };

    void StartNextAnimation();

    IAnimationPlaybackContext& _context;
    std::deque<Item> _queue;
    Item _current;
    bool _isCompleting = false;
    int _currentFrame = -1; // Counted in fixed steps.
    uint32_t _startCount = 0;
};

}
