#include "animation/AnimationPlayer.h"

#include <utility>

namespace animation {

const AutoAnimationAnimConfig* AnimationPlayer::PendingAnimation() const
{
    return _queue.empty() ? nullptr : _queue.front().Config;
}

bool AnimationPlayer::IsInterruptible() const
{
    return !_current.Config || _isCompleting || _current.Config->Abortable;
}

void AnimationPlayer::Enqueue(const AutoAnimationAnimConfig& animation, AnimationCompleteCallback callback)
{
    _queue.push_back({&animation, std::move(callback)});
}

void AnimationPlayer::ClearPendingAnimations()
{
    // What a requester asks for when he hears of it stays in the queue.
    for (size_t left = _queue.size(); left > 0 && !_queue.empty(); --left) {
        const AnimationCompleteCallback callback = std::move(_queue.front().Callback);
        _queue.pop_front();
        if (callback)
            callback(AnimationResult::Aborted);
    }
}

void AnimationPlayer::CompleteCurrentAnimation()
{
    const AutoAnimationAnimConfig* const animation = _current.Config;
    if (!animation)
        return;
    _isCompleting = true;
    if (const AnimationCompleteCallback callback = std::exchange(_current.Callback, nullptr))
        callback(AnimationResult::Success);
    // A request made by the callback has completed it already, or a reset has dropped it.
    if (!_current.Config)
        return;
    _context.AnimationDone(*animation);
    _current = {};
    _isCompleting = false;
}

void AnimationPlayer::AbortAll()
{
    if (_current.Config)
        _queue.push_front(std::exchange(_current, {}));
    _isCompleting = false;
    ClearPendingAnimations();
}

void AnimationPlayer::Reset()
{
    _queue.clear();
    _current = {};
    _isCompleting = false;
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
        if (_currentFrame >= animation->StopFrame * kStepsPerFrame)
            CompleteCurrentAnimation();
    }
    if (!_current.Config && !_queue.empty())
        StartNextAnimation();
}

void AnimationPlayer::StartNextAnimation()
{
    _current = std::move(_queue.front());
    _queue.pop_front();
    _isCompleting = false;
    _currentFrame = (_current.Config->StartFrame - 1) * kStepsPerFrame;
    ++_startCount;
}

}
