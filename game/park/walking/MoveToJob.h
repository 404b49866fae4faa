#pragma once

#include "park/agents/AnimationModule.h"
#include "park/walking/WalkerModule.h"

#include <optional>

namespace park {

NAMED_ENUM(MoveSpeed, Walk, Run)

// The point that an agent turns to when he has arrived. Without one he keeps his heading.
using LookTarget = std::optional<glm::vec3>;

// Takes an agent with a WalkerModule straight to a point. He first returns to the default visual state, and
// waits until his animations have ended. The callback means arrival: a cancelled move calls nobody.
class MoveToJob : public IBehaviourJob, public IPausableBehaviourJob {
public:
    MoveToJob(const glm::vec3& moveTarget, MoveSpeed speed,
        std::function<void()> targetReachedCallback = nullptr, const LookTarget& lookTarget = {});

    // Returns a walk that ends on the very point. Other moves end a short step before it.
    static engine::Ref<MoveToJob> Exact(const glm::vec3& moveTarget, const LookTarget& lookTarget);

    const glm::vec3& FinalGoal() const { return _finalGoal; }

    void Start(world::GameEntity& entity, IAgentController& controller) override;
    void Update(world::GameEntity& entity, IAgentController& controller, float seconds) override;
    bool IsDone(world::GameEntity&, IAgentController&) override { return DoneForced || _targetReached; }
    void Stop(world::GameEntity& entity, IAgentController& controller) override;

    // A paused job neither moves the agent nor arrives.
    void Pause(world::GameEntity& entity, IAgentController& controller) override;
    void Resume(world::GameEntity& entity, IAgentController& controller) override;

protected:
    // Returns the point that he must pass before the final goal, or nothing on the last stretch.
    virtual std::optional<glm::vec3> GetNextTargetPosition() { return {}; }
    virtual float ModifyMotion(float speed) const { return speed; } // in cells a second
    // It is called in each step in which he stands at the goal and faces the look target, until the job is
    // done.
    virtual void OnTargetReached(world::GameEntity& entity, IAgentController& controller);

    glm::vec3 _finalGoal;
    float _distanceVarianceToTargetPosition = 0.4f; // He has arrived when he is as near as this.
    engine::Handle<WalkerModule> _walker;

private:
    bool GetReady(IAgentController& controller);
    void ApplyMotion(const glm::vec3& target, float speed, float seconds);
    void OnMoveCanceled();

    MoveSpeed _speed;
    LookTarget _lookTarget;
    std::function<void()> _onTargetReached;
    engine::Handle<VisitorMotionModule> _visitorMotion;
    engine::Ref<bool> _awaitsState = engine::MakeRef<bool>(false); // The request may outlive the job.
    bool _paused = false;
    bool _targetReached = false;
};

// Starts the animation on arrival, and ends without waiting for it.
class MoveToAndPlayAnimationJob final : public MoveToJob {
public:
    MoveToAndPlayAnimationJob(const glm::vec3& moveTarget, MoveSpeed speed, std::string animationName,
        const LookTarget& lookTarget = {})
        : MoveToJob(moveTarget, speed, nullptr, lookTarget)
        , _animationName(std::move(animationName))
    {
    }

private:
    void OnTargetReached(world::GameEntity& entity, IAgentController& controller) override;

    std::string _animationName;
};

// Asks for the visual state on arrival, and ends without waiting for it.
class MoveToAndSetStateJob final : public MoveToJob {
public:
    MoveToAndSetStateJob(std::string targetState, const glm::vec3& moveTarget, MoveSpeed speed)
        : MoveToJob(moveTarget, speed)
        , _targetState(std::move(targetState))
    {
    }

private:
    void OnTargetReached(world::GameEntity& entity, IAgentController& controller) override;

    std::string _targetState;
};

}
