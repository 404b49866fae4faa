#include "park/agents/AnimationModule.h"

#include "world/GameEntity.h"

#include <algorithm>

namespace park {

void AnimationModule::WaitAndPlayAnimation(const std::string& animName)
{
    const engine::Handle<AgentModule> agent = Owner()->GetModule<AgentModule>();
    agent->WaitForInteraction(true);
    const auto resume = [agent](AnimationResult) {
        if (agent)
            agent->WaitForInteraction(false);
    };
    _controller.PlayAnimation(animName, resume, Begin::Immediately);
}

void AnimationModule::Reset()
{
    _controller.Reset();
    if (const auto motion = Owner()->GetModule<VisitorMotionModule>())
        motion->Override(0, 0);
}

void AnimationModule::Step()
{
    if (!_hasLookedForBall) {
        _hasLookedForBall = true;
        _ball = Owner()->GetModule<IBallFrameListener>();
    }
    _controller.Player().Step(_ball.Get());
}

engine::Fixed VisitorAnimatorState::Towards(
    engine::Fixed from, engine::Fixed to, engine::Fixed agility, engine::Fixed dt)
{
    const engine::Fixed distance = Abs(to - from);
    const engine::Fixed step = agility * distance * dt;
    return step <= 0 ? from : from + std::min(distance, step) * Sign(to - from);
}

}
