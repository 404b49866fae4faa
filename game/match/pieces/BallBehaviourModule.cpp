#include "match/pieces/BallBehaviourModule.h"

#include "match/Game.h"
#include "match/GamePresenter.h"
#include "match/GameSimulator.h"
#include "match/pieces/PlayerDataProvider.h"

#include <cmath>
#include <numbers>

namespace match {
namespace {

constexpr Fixed kPlayerBallDistance = Fixed::Tenth * 7;
constexpr int kStepsUntilReattachment = 10;
constexpr float kKickoffHeight = 5;
constexpr auto kRestingHeight = static_cast<float>(BallOffsetY);

}

BallBehaviourModule::BallBehaviourModule(
    engine::Handle<FixedPointPositionModule> rootPosition, const VOBallData& data)
    : PhysicsListenerModule(rootPosition, data.Game)
    , IsGhost(data.IsGhost)
{
    RootPosition().Height = kRestingHeight;
}

// With this mass and drag the ball rolls 1.7 times the length of its impulse.
std::vector<engine::BodyDefinition> BallBehaviourModule::Shapes() const
{
    return {{.Outline = engine::Shape::Circle(BallOffsetY),
        .Layer = "Ball",
        .Tag = "ball",
        .Mass = Fixed::Hundredth * 57,
        .Drag = 1,
        .Restitution = Fixed::Tenth * 4}};
}

void BallBehaviourModule::MoveBall(ActiveBallInput kind, FixedVector2 target)
{
    const auto kicker = _game->GetPlayerWithBallPossession();
    MoveInFrontOfPlayer(kicker->Transform());
    _game->ChangeBallPossession(nullptr);
    RootPosition().ApplyImpulse(target - kicker->Position());
    _lastAppliedForce = RootPosition().Velocity();
    _framesTilReattachment = kStepsUntilReattachment;
    _actuatingPlayer = kicker;
    _activeInput = kind;
    _target = target;
    _distance = _lastDistance = Distance(kicker->Position(), target);
    if (kind == ActiveBallInput::Kickoff)
        RootPosition().ChangeLayer("KickOffBall");
}

void BallBehaviourModule::MoveInFrontOfPlayer(const FixedPointPositionModule& player)
{
    SnapToPosition(player.Position() + player.Forward() * kPlayerBallDistance);
    RootPosition().SetRotation(player.Rotation());
}

void BallBehaviourModule::OnPlayerRotationChanged(const FixedPointPositionModule& player)
{
    ResetForce();
    MoveInFrontOfPlayer(player);
}

void BallBehaviourModule::PossessionChanged(engine::Handle<BasePlayerDataProvider> player)
{
    EndKick();
    RootPosition().ChangeLayer(player ? "AttachedBall" : "Ball");
    if (player) {
        _game->Presenter().OnBallStopped();
        OnPlayerRotationChanged(player->Transform());
    }
    OnStateChanged();
}

void BallBehaviourModule::EndKick()
{
    if (_activeInput == ActiveBallInput::Kickoff)
        Land();
    _activeInput = ActiveBallInput::None;
    _framesTilReattachment = 0;
}

void BallBehaviourModule::SnapToPosition(FixedVector2 position)
{
    PhysicsListenerModule::SnapToPosition(position);
    EndKick();
    _actuatingPlayer = nullptr;
}

void BallBehaviourModule::ResetForce()
{
    PhysicsListenerModule::ResetForce();
    _lastAppliedForce = {1, 1};
}

void BallBehaviourModule::Update()
{
    if (_framesTilReattachment > 0)
        --_framesTilReattachment;
    _game->Presenter().FollowBall(Position());
    if (const auto holder = _game->GetPlayerWithBallPossession()) {
        const FixedVector2 velocity = holder->Transform().Velocity();
        if (velocity != FixedVector2())
            RootPosition().SetVelocity(velocity);
        else
            ResetForce();
    }
    if (_activeInput == ActiveBallInput::Kickoff)
        Fly();
}

// A long kick comes down at its target and rolls on as a slow pass.
void BallBehaviourModule::Fly()
{
    const Fixed distance = Distance(Position(), _target);
    if (distance > _lastDistance) {
        Land();
        RootPosition().SetVelocity(RootPosition().Velocity() * (Fixed::Tenth * 2));
        return;
    }
    _lastDistance = distance;
    const float height =
        GetPointOnKickoffCurve(static_cast<float>(distance), kKickoffHeight, static_cast<float>(_distance));
    RootPosition().Height = std::max(kRestingHeight, height);
}

void BallBehaviourModule::Land()
{
    _activeInput = ActiveBallInput::Pass;
    RootPosition().ChangeLayer("Ball");
    RootPosition().Height = kRestingHeight;
}

void BallBehaviourModule::OnCollisionEnter(const Collision& collision)
{
    // A net swallows the ball instead of throwing it back.
    if (collision.OtherTag == "net")
        RootPosition().SetVelocity(RootPosition().Velocity() * Fixed::Tenth);
    else if (collision.OtherTag == "post")
        _game->Presenter().OnPostHit();
}

void BallBehaviourModule::OnTriggerEnter(const Collision& collision)
{
    if (_game->GetPlayerWithBallPossession())
        return;
    if (collision.OtherTag == "wall" && _game->HasFlag(TurnFlags::Executing)) {
        ResetForce();
        EndKick();
        _game->BallOutOfPlay(_actuatingPlayer, Position());
        return;
    }
    const auto toucher = collision.Other ? collision.Other->Footballer() : nullptr;
    if (toucher && !(toucher == _actuatingPlayer && _framesTilReattachment > 0))
        _game->Simulator().TriggerBallTouched(*toucher);
}

bool BallBehaviourModule::HasVisualState(const std::string& state) const
{
    const auto holder = IsGhost ? nullptr : _game->GetPlayerWithBallPossession();
    if (!holder)
        return false;
    return state == (holder->IsOwn() ? "attached" : "attachedOpponent")
        || (state == "selected" && holder->Selected());
}

float BallBehaviourModule::GetPointOnKickoffCurve(float x, float height, float maxDistance)
{
    return maxDistance > 0 ? std::sin(x * std::numbers::pi_v<float> / maxDistance) * height : 0;
}

}
