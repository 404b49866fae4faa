#pragma once

#include "animation/events/AnimationEventProvider.h"
#include "engine/physics/Fixed.h"
#include "park/agents/AgentModule.h"

#include <functional>
#include <map>
#include <string>
#include <vector>

namespace park {

// A module that goes on with its entity's animations, right after them in each fixed step.
class IAnimationStepListener {
public:
    virtual ~IAnimationStepListener() = default;
    virtual void OnAnimationStep() = 0;
};

// The visual states and animations of an agent or object. They run without a model, which only shows them.
// The first module of the entity that is an IBallFrameListener hears of the frames that touch the ball. When
// the entity is disposed, whoever still waits for an animation hears Aborted.
class AnimationModule final : public world::IGameEntityModule, public IAgentController {
public:
    using EventData = std::map<std::string, std::string>;
    using EventListener = engine::Ref<std::function<void(const EventData&)>>;

    explicit AnimationModule(engine::Ref<const animation::AutoAnimationConfig> config,
        animation::Idles idles = animation::Idles::OutsideDefaultState,
        animation::AnimationEventsConfig events = {})
        : _controller(config, idles)
        , _events(_controller.Player(), std::move(events))
    {
    }

    animation::AutoAnimationController& AAC() override { return _controller; }
    animation::AnimationEventProvider& Events() { return _events; }

    // When either has ended, the actor goes on to the visual state `animationCompleteState`, unless that is
    // empty.
    void PlayAnimation(const std::string& animName, const std::string& animationCompleteState, Begin begin);
    void PassVisualState(
        const std::string& visualStateName, const std::string& animationCompleteState, Transition transition);
    // Starts what the entity's render state names: its visual state, and then its animation.
    void StartRenderState(Begin begin);

    // The handler on the model fires each event under its type. Registering a listener twice for a type
    // throws.
    void RegisterEventListener(const std::string& type, const EventListener& listener);
    void UnRegisterEventListener(const std::string& type, const EventListener& listener);
    void FireEvent(const std::string& type, const EventData& data);

    // The agent's jobs pause until the animation has ended.
    void WaitAndPlayAnimation(const std::string& animName);
    // Brings the agent to rest at once, in the default state and without motion. No callback is called.
    void Reset();

    // Goes on by one fixed step. An AgentGroup calls it for an agent, and its renderer for an object.
    void Step();

    void Dispose() override { _controller.Player().AbortAll(); }

private:
    AnimationCompleteCallback OnAnimationComplete(const std::string& nextState);

    animation::AutoAnimationController _controller;
    animation::AnimationEventProvider _events;
    std::map<std::string, std::vector<EventListener>> _eventListeners; // by type
    engine::Handle<IBallFrameListener> _ball;
    std::vector<engine::Handle<IAnimationStepListener>> _stepListeners;
    bool _hasLookedForModules = false;
};

// Adds an AnimationModule with the animations and events of the actor that the entity's definition names.
void AddAnimationModule(world::GameEntity& entity, animation::Idles idles);

// The motion that a figure shows. The velocity is 1 at a full run and negative backwards; the direction is -1
// for steps to the left and 1 for steps to the right.
struct VisitorAnimatorState {
    engine::Fixed Velocity;
    engine::Fixed Direction;

    // Both return `from` eased towards the other. The agility is the share of the difference that goes in a
    // second.
    static engine::Fixed Towards(
        engine::Fixed from, engine::Fixed to, engine::Fixed agility, engine::Fixed dt);
    static VisitorAnimatorState Towards(const VisitorAnimatorState& from, const VisitorAnimatorState& target,
        engine::Fixed agility, engine::Fixed dt);
};

// Keeps the motion that an agent's mover last asked his figure to show.
class VisitorMotionModule final : public world::IGameEntityModule {
public:
    void Override(engine::Fixed direction, engine::Fixed velocity) { _state = {velocity, direction}; }
    engine::Fixed Velocity() const { return _state.Velocity; }
    const VisitorAnimatorState& GetActorAnimatorState() const { return _state; }

private:
    VisitorAnimatorState _state;
};

}
