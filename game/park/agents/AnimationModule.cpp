#include "park/agents/AnimationModule.h"

#include "animation/AnimationRepository.h"
#include "park/entities/GameObjectDefinition.h"
#include "park_view/entities/MeshRenderModule.h"
#include "world/GameEntity.h"

#include <algorithm>

namespace park {

void AnimationModule::PlayAnimation(
    const std::string& animName, const std::string& animationCompleteState, Begin begin)
{
    _controller.PlayAnimation(animName, OnAnimationComplete(animationCompleteState), begin);
}

void AnimationModule::PassVisualState(
    const std::string& visualStateName, const std::string& animationCompleteState, Transition transition)
{
    _controller.SetVisualState(visualStateName, OnAnimationComplete(animationCompleteState), transition);
}

// A request that another has pushed out of the queue leads nowhere.
AnimationCompleteCallback AnimationModule::OnAnimationComplete(const std::string& nextState)
{
    if (nextState.empty())
        return nullptr;
    return [this, nextState](AnimationResult result) {
        if (result != AnimationResult::Aborted)
            SetVisualState(nextState);
    };
}

void AnimationModule::StartRenderState(Begin begin)
{
    const auto renderer = engine::RefCast<park_view::MeshRenderModule>(Owner()->Renderer());
    const std::optional<park_view::MeshRenderInfo> info = renderer->GetStateInfo(renderer->State());
    if (!info)
        return;
    if (!info->VisualState.empty())
        PassVisualState(info->VisualState, info->Animation.empty() ? info->NextState : "", Transition::Play);
    if (!info->Animation.empty())
        PlayAnimation(info->Animation, info->NextState, begin);
}

void AnimationModule::RegisterEventListener(const std::string& type, const EventListener& listener)
{
    if (std::ranges::count(_eventListeners[type], listener))
        throw engine::Error("AnimationEventListener already registered!");
    _eventListeners[type].push_back(listener);
}

void AnimationModule::UnRegisterEventListener(const std::string& type, const EventListener& listener)
{
    std::erase(_eventListeners[type], listener);
}

void AnimationModule::FireEvent(const std::string& type, const EventData& data)
{
    if (const auto found = _eventListeners.find(type); found != _eventListeners.end()) {
        for (const EventListener& listener : std::vector(found->second))
            (*listener)(data);
    }
}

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
    if (!_hasLookedForModules) {
        _hasLookedForModules = true;
        _stepListeners = Owner()->GetModules<IAnimationStepListener>();
        _ball = Owner()->GetModule<IBallFrameListener>();
    }
    _controller.Player().Step(_ball.Get());
    for (const auto& listener : _stepListeners) {
        if (listener && Owner())
            listener->OnAnimationStep();
    }
}

void AddAnimationModule(world::GameEntity& entity, animation::Idles idles)
{
    const core::EnsuredService<animation::AnimationRepository> animations;
    const auto config = animations->GetConfig(entity.GetModule<GameObjectDefinition>()->AnimationActor());
    entity.AddModule(engine::MakeRef<AnimationModule>(config, idles, animation::LoadEventsOf(*config)));
}

engine::Fixed VisitorAnimatorState::Towards(
    engine::Fixed from, engine::Fixed to, engine::Fixed agility, engine::Fixed dt)
{
    const engine::Fixed distance = Abs(to - from);
    const engine::Fixed step = agility * distance * dt;
    return step <= 0 ? from : from + std::min(distance, step) * Sign(to - from);
}

VisitorAnimatorState VisitorAnimatorState::Towards(const VisitorAnimatorState& from,
    const VisitorAnimatorState& target, engine::Fixed agility, engine::Fixed dt)
{
    return {Towards(from.Velocity, target.Velocity, agility, dt),
        Towards(from.Direction, target.Direction, agility, dt)};
}

}
