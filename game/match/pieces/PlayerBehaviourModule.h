#pragma once

#include "match/actions/BallInput.h"
#include "match/pieces/FootballerJobs.h"
#include "match/pieces/PhysicsListenerModule.h"
#include "park/agents/AgentModule.h"

namespace engine {
class Object;
}

namespace match {

// The body of a footballer: it runs, turns and kicks, and it starts a tackle when it meets the ball's holder.
class BasePlayerBehaviourModule : public PhysicsListenerModule, public park::IBallFrameListener {
public:
    using Callback = GameInput::Callback;

    BasePlayerBehaviourModule(
        engine::Handle<FixedPointPositionModule> rootPosition, BasePlayerDataProvider& player);

    // His model sets these: the ball lies at the first while he kicks, and a tackler faces him at the second.
    engine::Handle<engine::Object> BallJoint, TacklingAttachmentJoint;

    park::AgentModule& Agent() const;
    park::AnimationModule& Animation() const;

    void MoveToPosition(FixedVector2 position, Callback onTargetReached = nullptr, bool backwards = false);
    // He must hold the ball. It leaves his foot at a frame of the animation; the callback comes at its end.
    void Kick(ActiveBallInput kind, FixedVector2 target, Callback callback);
    // Stops him where he is, at once and without callbacks. Returns what lets him go on with his plan, which
    // is empty when nothing is left of it.
    Callback Interrupt();
    // A ball that he holds stays in front of him.
    void LookAtFromPosition(FixedVector2 position, FixedVector2 target) override;
    void SetRotation(Fixed degrees);

    // Returns the nearest point to the target at which a run from `position` may end.
    virtual FixedVector2 RestrictToPlayArea(
        FixedVector2 target, FixedVector2 position, Fixed maxDistance) const = 0;
    virtual FixedVector2 NearestInPlayArea(FixedVector2 target) const = 0;
    bool IsInPlayArea(FixedVector2 target) const { return NearestInPlayArea(target) == target; }
    bool IsInGoalArea(FixedVector2 target) const; // The area of his own keeper.
    bool GoalInReach(Fixed distanceFactor) const;
    // Returns how near the middle of the ball has to come to him to touch him.
    Fixed BallReach() const { return CatchRadius() + BallOffsetY; }

    void OnTurnStarted() { _playerCollisions.clear(); }

    engine::Handle<BasePlayerDataProvider> Footballer() const override { return _player; }
    void OnTriggerEnter(const Collision& collision) override;
    void AttachBallToEntity() override;
    void DetachBallFromEntity() override;

protected:
    virtual Fixed CatchRadius() const { return PlayerCatchRadius; }

    const engine::Handle<BasePlayerDataProvider> _player;

private:
    struct PendingKick {
        ActiveBallInput Kind;
        FixedVector2 Target;
    };

    Callback Finishing(Callback callback);
    void DropKick();

    mutable engine::Handle<park::AgentModule> _agent; // Is looked up at its first use.
    std::vector<engine::Handle<BasePlayerDataProvider>> _playerCollisions; // Those he has met in this turn.
    std::optional<PendingKick> _kick;
    Callback _resume;
};

class PlayerBehaviourModule final : public BasePlayerBehaviourModule {
public:
    using BasePlayerBehaviourModule::BasePlayerBehaviourModule;

    std::vector<engine::BodyDefinition> Shapes() const override;
    // Keeps him on the pitch, away from his team-mates and out of the goals.
    FixedVector2 RestrictToPlayArea(
        FixedVector2 target, FixedVector2 position, Fixed maxDistance) const override;
    FixedVector2 NearestInPlayArea(FixedVector2 target) const override;

private:
    bool KeepAwayFromTeamMates(FixedVector2& target) const;
};

// A keeper stays in his area and faces the pitch while he moves.
class GoalkeeperBehaviourModule final : public BasePlayerBehaviourModule {
public:
    using BasePlayerBehaviourModule::BasePlayerBehaviourModule;

    std::vector<engine::BodyDefinition> Shapes() const override;
    FixedVector2 RestrictToPlayArea(
        FixedVector2 target, FixedVector2 position, Fixed maxDistance) const override;
    FixedVector2 NearestInPlayArea(FixedVector2 target) const override;

private:
    Fixed CatchRadius() const override;
};

}
