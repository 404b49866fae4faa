#pragma once

#include "park/agents/AgentModule.h"

#include <functional>
#include <string>

namespace park {

// Base of the jobs that wait for a request to the animation controller. The request may outlive the job.
class AnimationRequestJob : public IBehaviourJob {
public:
    bool IsDone(world::GameEntity&, IAgentController&) override { return DoneForced || HasReported(); }

protected:
    // Returns the callback for the request. Whatever the result is, it notes it and then calls `then`.
    AnimationCompleteCallback OnReport(std::function<void()> then = nullptr) const;
    bool HasReported() const { return *_hasReported; }

private:
    engine::Ref<bool> _hasReported = engine::MakeRef<bool>(false);
};

// Asks for a visual state and ends when that request does.
class ChangeStateJob : public AnimationRequestJob {
public:
    explicit ChangeStateJob(std::string targetVisualState)
        : _targetVisualState(std::move(targetVisualState))
    {
    }

    void Start(world::GameEntity& entity, IAgentController& controller) override;

protected:
    std::string _targetVisualState;
};

// The same, but it also ends when the agent has come to that state in another way.
class ChangeVisualStateJob final : public ChangeStateJob {
public:
    using ChangeStateJob::ChangeStateJob;
    bool IsDone(world::GameEntity& entity, IAgentController& controller) override;
};

// Enters a state whose animations lead back to the default state, and ends there.
class PlayIdleJob final : public ChangeStateJob {
public:
    using ChangeStateJob::ChangeStateJob;
    bool IsDone(world::GameEntity& entity, IAgentController& controller) override;
};

// Plays an animation by name, then returns to the visual state that the agent had, or to the one given. The
// callback belongs to the animation: it comes when that ends in any way, also after the job was cancelled.
class SpecialAnimationJob : public AnimationRequestJob {
public:
    SpecialAnimationJob(std::string specialAnimation, std::function<void()> callback, Begin begin,
        std::function<void()> startCallBack = nullptr);
    SpecialAnimationJob(std::string specialAnimation, std::string targetVisualState,
        std::function<void()> callback, Begin begin);

    void Start(world::GameEntity& entity, IAgentController& controller) override;
    void Stop(world::GameEntity& entity, IAgentController& controller) override;

private:
    std::string _animationName;
    std::string _targetVisualState;
    std::function<void()> _onAnimationComplete;
    std::function<void()> _onStartAnimation;
    Begin _begin;
};

// Plays an animation again and again, until the job is cancelled or the animation cannot be played.
class LoopAnimationJob final : public IBehaviourJob {
public:
    explicit LoopAnimationJob(std::string animationName)
        : _animationName(std::move(animationName))
    {
    }

    void Start(world::GameEntity& entity, IAgentController& controller) override;
    void Update(world::GameEntity& entity, IAgentController& controller, float seconds) override;
    bool IsDone(world::GameEntity& entity, IAgentController& controller) override;
    void Stop(world::GameEntity& entity, IAgentController& controller) override;

private:
    std::string _animationName;
    engine::Ref<std::optional<AnimationResult>> _result; // of the round that was asked for last
};

class WaitForSecondsJob final : public IBehaviourJob {
public:
    explicit WaitForSecondsJob(float time, std::function<void()> onDoneCallback = nullptr)
        : _waitingTime(time)
        , _onDone(std::move(onDoneCallback))
    {
    }

    void Update(world::GameEntity& entity, IAgentController& controller, float seconds) override;
    bool IsDone(world::GameEntity&, IAgentController&) override { return DoneForced || _waitingFinished; }

private:
    float _waitingTime;
    std::function<void()> _onDone;
    float _timeAccu = 0;
    bool _waitingFinished = false;
};

}
