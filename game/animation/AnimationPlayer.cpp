/*
 * Plays queued animations one at a time by counting fixed steps. Step moves the current one on,
 * tells the ball and the watchers, completes it at its stop frame and starts the next from the
 * queue. Callbacks and watchers may call back into the player, so items and callbacks are taken
 * out of the members before anyone is told, and _current is checked again afterwards.
 */
#include "animation/AnimationPlayer.h"

#include <algorithm>
#include <utility>

namespace animation {

const AutoAnimationAnimConfig* AnimationPlayer::PendingAnimation() const
{
    return _queue.empty() ? nullptr : _queue.front().Config;
}

bool AnimationPlayer::IsInterruptible() const
{
    // While its success is being told, even an animation that is not abortable may be replaced.
    return !_current.Config || _isCompleting || _current.Config->Abortable;
}

float AnimationPlayer::NormalizedTime() const
{
    if (!_current.Config || _current.Config->StopFrame <= 0)
        return 0;
    return std::max(CurrentFrame(), 0.f) / static_cast<float>(_current.Config->StopFrame);
}

void AnimationPlayer::SyncronizeNormalizedTime(float currentMasterFrame)
{
    // Takes a frame, not a share, and drops parts of a step. Step goes on from there, so ball
    // frames that were jumped over are not told.
    const int frame = static_cast<int>(currentMasterFrame * kStepsPerFrame);
    if (std::exchange(_currentFrame, frame) != frame)
        ++_startCount;
}

void AnimationPlayer::Enqueue(const AutoAnimationAnimConfig& animation, AnimationCompleteCallback callback)
{
    _queue.push_back({&animation, std::move(callback)});
}

void AnimationPlayer::ClearPendingAnimations()
{
    // What a requester asks for when he hears of it stays in the queue.
    for (size_t left = _queue.size(); left > 0 && !_queue.empty(); --left) {
        if (const AnimationCompleteCallback callback = TakeNext().Callback)
            callback(AnimationResult::Aborted);
    }
}

void AnimationPlayer::CompleteCurrentAnimation()
{
    const AutoAnimationAnimConfig* const animation = _current.Config;
    if (!animation)
        return;
    _isCompleting = true;
    // Taking the callback out first means that a nested call can't run it twice.
    if (const AnimationCompleteCallback callback = std::exchange(_current.Callback, nullptr))
        callback(AnimationResult::Success);
    // A request made by the callback has completed it already, or a reset has dropped it.
    if (!_current.Config)
        return;
    _context.AnimationDone(*animation);
    EndCurrent();
}

void AnimationPlayer::AbortAll()
{
    // The current request goes to the front, so its requester hears Aborted before those that
    // wait.
    if (Item ended = EndCurrent(); ended.Config)
        _queue.insert(_queue.begin(), std::move(ended));
    ClearPendingAnimations();
}

void AnimationPlayer::Reset()
{
    // Clearing comes first, so a request that a watcher makes on hearing of the end survives.
    _queue.clear();
    EndCurrent();
}

void AnimationPlayer::Step(IBallFrameListener* ball)
{
    if (const AutoAnimationAnimConfig* const animation = _current.Config) {
        ++_currentFrame;
        const auto isAt = [this](std::optional<int> frame) {
            return frame && _currentFrame == *frame * kStepsPerFrame;
        };
        if (ball && isAt(animation->AttachBall))
            ball->AttachBallToEntity();
        if (ball && isAt(animation->DetachBall))
            ball->DetachBallFromEntity();
        Watchers.ForEach([this](auto& listener) {
            // An earlier watcher may have ended the animation, and then the rest hear no update.
            if (_current.Config)
                listener.AnimationUpdated(*this);
        });
        if (_currentFrame >= animation->StopFrame * kStepsPerFrame)
            CompleteCurrentAnimation();
    }
    // Also runs right after a completion, so no step passes between two animations.
    if (!_current.Config && !_queue.empty())
        StartNextAnimation();
}

void AnimationPlayer::StartNextAnimation()
{
    _current = TakeNext();
    _isCompleting = false;
    // With a start frame of 1 the count begins at frame 0, and the next Step makes the first move.
    _currentFrame = (_current.Config->StartFrame - 1) * kStepsPerFrame;
    ++_startCount;
    const AutoAnimationAnimConfig* const started = _current.Config;
    Watchers.ForEach([&](auto& listener) { listener.AnimationChanged(*this, nullptr, started); });
}

AnimationPlayer::Item AnimationPlayer::TakeNext()
{
    // The queue must not be empty.
    Item next = std::move(_queue.front());
    _queue.erase(_queue.begin());
    return next;
}

// Returns an empty item when nothing plays.
AnimationPlayer::Item AnimationPlayer::EndCurrent()
{
    // Emptied before the watchers hear, so they find no current animation. The callback is left to
    // the caller, and only AbortAll uses it.
    Item ended = std::exchange(_current, {});
    _isCompleting = false;
    if (ended.Config)
        Watchers.ForEach([&](auto& listener) { listener.AnimationChanged(*this, ended.Config, nullptr); });
    return ended;
}

}
