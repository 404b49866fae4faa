#pragma once

#include "match/GameExtensions.h"
#include "park/agents/BehaviourJobs.h"

#include <functional>
#include <optional>

namespace park {
class VisitorMotionModule;
}

namespace match {

class BasePlayerDataProvider;
class FixedPointPositionModule;

// Base of a footballer's runs. A run sets his velocity in each step, and the physics moves him. One that is
// cancelled ends without its callback. One that is paused takes him on to its target, and ends only when it
// has been resumed.
class FPMoveJob : public park::IBehaviourJob, public park::IPausableBehaviourJob {
public:
    FixedVector2 TargetPosition() const { return _targetPosition; }

    void Start(world::GameEntity& entity, park::IAgentController& controller) override;
    void Update(world::GameEntity& entity, park::IAgentController& controller, float seconds) override;
    bool IsDone(world::GameEntity&, park::IAgentController&) override { return DoneForced || _targetReached; }
    void Stop(world::GameEntity& entity, park::IAgentController& controller) override;
    void Pause(world::GameEntity&, park::IAgentController&) override { _paused = true; }
    void Resume(world::GameEntity& entity, park::IAgentController& controller) override;

protected:
    FPMoveJob(FixedVector2 moveTarget, BasePlayerDataProvider& player, std::function<void()> onTargetReached);

    virtual void Steer(FixedVector2 heading) = 0; // The heading has the length 1.
    virtual void OnTargetReached();

    const engine::Handle<BasePlayerDataProvider> _player;
    engine::Handle<park::VisitorMotionModule> _visitorMotion;

private:
    FixedVector2 _targetPosition;
    std::function<void()> _onTargetReached;
    bool _targetReached = false;
    bool _paused = false;
};

// The usual run. With a look target he turns to that point when he has arrived.
class FPMoveToJob final : public FPMoveJob {
public:
    FPMoveToJob(FixedVector2 moveTarget, BasePlayerDataProvider& player,
        std::function<void()> onTargetReached, std::optional<FixedVector2> lookTarget = {})
        : FPMoveJob(moveTarget, player, std::move(onTargetReached))
        , _lookTarget(lookTarget)
    {
    }

private:
    void Steer(FixedVector2 heading) override;
    void OnTargetReached() override;

    std::optional<FixedVector2> _lookTarget;
};

// He runs at full speed with his back to the target.
class FPMoveBackwardsJob final : public FPMoveJob {
public:
    FPMoveBackwardsJob(
        FixedVector2 moveTarget, BasePlayerDataProvider& player, std::function<void()> onTargetReached)
        : FPMoveJob(moveTarget, player, std::move(onTargetReached))
    {
    }

    void Start(world::GameEntity& entity, park::IAgentController& controller) override;

private:
    void Steer(FixedVector2 heading) override;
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
class GoalkeeperJumpJob final : public park::AnimationRequestJob, public park::IPausableBehaviourJob {
public:
    // With a callback he catches the ball. It is called when both the dive and its animation are over.
    GoalkeeperJumpJob(FixedVector2 moveTarget, BasePlayerDataProvider& player, FixedPointPositionModule& ball,
        std::function<void()> onSaved);

    void Start(world::GameEntity& entity, park::IAgentController& controller) override;
    void Update(world::GameEntity& entity, park::IAgentController& controller, float seconds) override;
    bool IsDone(world::GameEntity&, park::IAgentController&) override { return DoneForced || _isOver; }
    void Stop(world::GameEntity& entity, park::IAgentController& controller) override;
    // A paused dive goes on. When it is resumed, it begins anew from where he and the ball are then.
    void Pause(world::GameEntity&, park::IAgentController&) override { _paused = true; }
    void Resume(world::GameEntity& entity, park::IAgentController& controller) override;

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
    bool _paused = false;
};

}
