#pragma once

#include "engine/physics/Fixed.h"
#include "park/agents/AgentModule.h"

#include <string>

namespace park {

// The visual states and animations of an agent. They run without a model, which only shows them. The first
// module of the entity that is an IBallFrameListener hears of the frames that touch the ball. When the entity
// is disposed, whoever still waits for an animation hears Aborted.
class AnimationModule final : public world::IGameEntityModule, public IAgentController {
public:
    explicit AnimationModule(engine::Ref<const animation::AutoAnimationConfig> config)
        : _controller(std::move(config))
    {
    }

    animation::AutoAnimationController& AAC() override { return _controller; }

    // The agent's jobs pause until the animation has ended.
    void WaitAndPlayAnimation(const std::string& animName);
    // Brings the agent to rest at once, in the default state and without motion. No callback is called.
    void Reset();

    void Dispose() override { _controller.Player().AbortAll(); }

private:
    friend class AgentGroup;

    void Step();

    animation::AutoAnimationController _controller;
    engine::Handle<IBallFrameListener> _ball;
    bool _hasLookedForBall = false;
};

// The motion that a figure shows. The velocity is 1 at a full run and negative backwards; the direction is -1
// for steps to the left and 1 for steps to the right.
struct VisitorAnimatorState {
    engine::Fixed Velocity;
    engine::Fixed Direction;

    // Returns `from` eased towards `to`. The agility is the share of the difference that goes in a second.
    static engine::Fixed Towards(
        engine::Fixed from, engine::Fixed to, engine::Fixed agility, engine::Fixed dt);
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
