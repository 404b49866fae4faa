#pragma once

#include "match/actions/BallInput.h"
#include "match/pieces/PhysicsListenerModule.h"
#include "park_view/entities/VisualState.h"

namespace match {

// What a ball's entity is made from.
struct VOBallData {
    bool IsGhost = false; // It shows where a planned action leaves the ball.
    engine::Handle<match::Game> Game;
};

// The ball: it sticks to its holder, flies when it is kicked, and reports whom and what it touches. Its
// visual states are "attached", "attachedOpponent" and "selected".
class BallBehaviourModule final : public PhysicsListenerModule, public park_view::IVisualStateProvider {
public:
    BallBehaviourModule(engine::Handle<FixedPointPositionModule> rootPosition, const VOBallData& data);

    const bool IsGhost;
    bool UsingBall = false; // The holder has begun a kick, so nobody can tackle him.
    engine::Handle<engine::Object> PictureJoint; // While it is set, the picture lies at this foot.

    FixedVector2 Position() const { return RootPosition().Position(); }
    // Returns the footballer whose kick moves the ball; null once the ball has been put somewhere.
    engine::Handle<BasePlayerDataProvider> ActuatingPlayer() const { return _actuatingPlayer; }
    ActiveBallInput CurrentActiveBallInput() const { return _activeInput; }
    Fixed KickSpeed() const { return Length(_lastAppliedForce); } // As it was right after the last kick.

    // The holder kicks the ball, with an impulse as long as the way to the target.
    void MoveBall(ActiveBallInput kind, FixedVector2 target);
    void MoveInFrontOfPlayer(const FixedPointPositionModule& player);
    void OnPlayerRotationChanged(const FixedPointPositionModule& player);
    void PossessionChanged(engine::Handle<BasePlayerDataProvider> player);
    // The last kick is over: the ball is on the grass, and everybody may take it.
    void EndKick();

    std::vector<engine::BodyDefinition> Shapes() const override;
    void OnCollisionEnter(const Collision& collision) override;
    void OnTriggerEnter(const Collision& collision) override;
    void Update() override;
    void SnapToPosition(FixedVector2 position) override;
    void ResetForce() override;
    bool HasVisualState(const std::string& state) const override;

    // Returns the height of a long kick at the distance x from either of its ends.
    static float GetPointOnKickoffCurve(float x, float height, float maxDistance);

private:
    void Fly();
    void Land();

    engine::Handle<BasePlayerDataProvider> _actuatingPlayer;
    ActiveBallInput _activeInput = ActiveBallInput::None;
    FixedVector2 _target;
    Fixed _distance; // From the kicker to the target.
    Fixed _lastDistance; // The nearest that a long kick has come to its target.
    int _framesTilReattachment = 0; // For so many steps the kicker's touch does not count.
    FixedVector2 _lastAppliedForce{1, 1};
};

}
