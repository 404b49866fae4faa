#include "park/agents/BehaviourJobs.h"

namespace park {

AnimationCompleteCallback AnimationRequestJob::OnReport(std::function<void()> then) const
{
    return [hasReported = _hasReported, then = std::move(then)](AnimationResult) {
        *hasReported = true;
        if (then)
            then();
    };
}

void ChangeStateJob::Start(world::GameEntity&, IAgentController& controller)
{
    controller.SetVisualState(_targetVisualState, OnReport());
}

bool ChangeVisualStateJob::IsDone(world::GameEntity& entity, IAgentController& controller)
{
    return ChangeStateJob::IsDone(entity, controller)
        || controller.AAC().CurrentStateName() == _targetVisualState;
}

bool PlayIdleJob::IsDone(world::GameEntity&, IAgentController& controller)
{
    return DoneForced || (HasReported() && controller.AAC().CurrentStateName() == animation::kDefaultState);
}

SpecialAnimationJob::SpecialAnimationJob(std::string specialAnimation, std::function<void()> callback,
    Begin begin, std::function<void()> startCallBack)
    : _animationName(std::move(specialAnimation))
    , _onAnimationComplete(std::move(callback))
    , _onStartAnimation(std::move(startCallBack))
    , _begin(begin)
{
}

SpecialAnimationJob::SpecialAnimationJob(
    std::string specialAnimation, std::string targetVisualState, std::function<void()> callback, Begin begin)
    : SpecialAnimationJob(std::move(specialAnimation), std::move(callback), begin)
{
    _targetVisualState = std::move(targetVisualState);
}

void SpecialAnimationJob::Start(world::GameEntity&, IAgentController& controller)
{
    if (_targetVisualState.empty())
        _targetVisualState = controller.AAC().CurrentStateName();
    // An unknown animation reports at once, and its end must not be told before its start.
    if (_onStartAnimation)
        _onStartAnimation();
    controller.PlaySpecialAnimation(_animationName, OnReport(_onAnimationComplete), _begin);
}

void SpecialAnimationJob::Stop(world::GameEntity&, IAgentController& controller)
{
    controller.SetVisualState(_targetVisualState);
}

void LoopAnimationJob::Start(world::GameEntity&, IAgentController& controller)
{
    _result = engine::MakeRef<std::optional<AnimationResult>>();
    controller.PlaySpecialAnimation(
        _animationName, [last = _result](AnimationResult result) { *last = result; }, Begin::InTurn);
}

void LoopAnimationJob::Update(world::GameEntity& entity, IAgentController& controller, float)
{
    if (*_result == AnimationResult::Success)
        Start(entity, controller);
}

bool LoopAnimationJob::IsDone(world::GameEntity&, IAgentController&)
{
    return DoneForced || _result->value_or(AnimationResult::Success) != AnimationResult::Success;
}

void LoopAnimationJob::Stop(world::GameEntity&, IAgentController& controller)
{
    controller.AAC().StopAnimation();
}

void WaitForSecondsJob::Update(world::GameEntity&, IAgentController&, float seconds)
{
    _timeAccu += seconds;
    _waitingFinished = _timeAccu >= _waitingTime;
    if (_waitingFinished && _onDone)
        _onDone();
}

}
