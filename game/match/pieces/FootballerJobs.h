#pragma once

#include "match/GameExtensions.h"
#include "park/agents/BehaviourJobs.h"

#include <functional>

namespace park {
class VisitorMotionModule;
}

namespace match {

class BasePlayerDataProvider;
class FixedPointPositionModule;

// A footballer's run. It sets his velocity in each step, and the physics moves him. A run that is cancelled
// ends without its callback.
class FPMoveToJob final : public park::IBehaviourJob {
public:
    FPMoveToJob(
        FixedVector2 moveTarget, BasePlayerDataProvider& player, std::function<void()> onTargetReached);

    FixedVector2 TargetPosition() const { return _targetPosition; }

    void Start(world::GameEntity& entity, park::IAgentController& controller) override;
    void Update(world::GameEntity& entity, park::IAgentController& controller, float seconds) override;
    bool IsDone(world::GameEntity&, park::IAgentController&) override { return DoneForced || _targetReached; }
    void Stop(world::GameEntity& entity, park::IAgentController& controller) override;

private:
    FixedVector2 _targetPosition;
    engine::Handle<BasePlayerDataProvider> _player;
    std::function<void()> _onTargetReached;
    engine::Handle<park::VisitorMotionModule> _visitorMotion;
    bool _targetReached = false;
};

// The scorer's celebration: he slides on in the direction in which he looks.
class SpecialCheerJob final : public park::SpecialAnimationJob {
public:
    explicit SpecialCheerJob(BasePlayerDataProvider& player);

    void Update(world::GameEntity& entity, park::IAgentController& controller, float seconds) override;
    void Stop(world::GameEntity& entity, park::IAgentController& controller) override;

private:
    engine::Handle<BasePlayerDataProvider> _player;
    Fixed _speed = 10;
    int _waitFrames = 5;
};

// A keeper's dive to the point where he meets the way of a shot. Whether he catches it is decided before: the
// job slows the ball down for him, or lets it fly past.
class GoalkeeperJumpJob final : public park::AnimationRequestJob {
public:
    // With a callback he catches the ball. It is called when both the dive and its animation are over.
    GoalkeeperJumpJob(FixedVector2 moveTarget, BasePlayerDataProvider& player, FixedPointPositionModule& ball,
        std::function<void()> onSaved);

    void Start(world::GameEntity& entity, park::IAgentController& controller) override;
    void Update(world::GameEntity& entity, park::IAgentController& controller, float seconds) override;
    bool IsDone(world::GameEntity&, park::IAgentController&) override { return DoneForced || _isOver; }
    void Stop(world::GameEntity& entity, park::IAgentController& controller) override;

private:
    std::string AnimationName() const;

    FixedVector2 _targetPosition;
    engine::Handle<BasePlayerDataProvider> _player;
    engine::Handle<FixedPointPositionModule> _ball;
    std::function<void()> _onSaved;
    FixedVector2 _totalDistance;
    int _framesElapsed = 0;
    bool _targetReached = false;
    bool _isOver = false;
};

}
