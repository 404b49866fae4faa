#include "match/pieces/FootballerJobs.h"

#include "match/pieces/PlayerBehaviourModule.h"
#include "park/agents/AnimationModule.h"
#include "world/GameEntity.h"

#include <utility>

namespace match {
namespace {

constexpr Fixed kRunSpeed = Fixed::Hundredth * 532; // Units a second.
constexpr Fixed kShareWithBall = Fixed::Hundredth * 66;
constexpr Fixed kShareOfKeeper = Fixed::Tenth * 5;
constexpr Fixed kArrivalTolerance = Fixed::Tenth;

constexpr int FRAMES_UNTIL_CATCH = 28;
constexpr Fixed MAX_VELOCITY_PER_UNIT = Fixed::Tenth * 15;
constexpr Fixed kDiveSeconds = Fixed::Tenth * 12;

bool IsNear(FixedVector2 a, FixedVector2 b, Fixed tolerance)
{
    return ExactSquare(b - a) <= ExactSquare(tolerance);
}

}

FPMoveJob::FPMoveJob(
    FixedVector2 moveTarget, BasePlayerDataProvider& player, std::function<void()> onTargetReached)
    : _player(&player)
    , _targetPosition(moveTarget)
    , _onTargetReached(std::move(onTargetReached))
{
}

void FPMoveJob::Start(world::GameEntity& entity, park::IAgentController& controller)
{
    _visitorMotion = entity.GetModule<park::VisitorMotionModule>();
    _player->Transform().Wake();
    controller.SetVisualState(animation::kDefaultState);
}

void FPMoveJob::Update(world::GameEntity& entity, park::IAgentController& controller, float)
{
    FixedPointPositionModule& body = _player->Transform();
    const FixedVector2 position = body.Position();
    if (!IsNear(position, _targetPosition, kArrivalTolerance))
        return Steer(Normalized(_targetPosition - position));
    if (_paused)
        return Stop(entity, controller);
    // He stands on his target before the next step of his plan begins there.
    _targetReached = true;
    body.SetPosition(_targetPosition);
    body.ResetDynamics();
    OnTargetReached();
}

void FPMoveJob::OnTargetReached()
{
    if (_onTargetReached)
        _onTargetReached();
}

void FPMoveJob::Stop(world::GameEntity&, park::IAgentController&)
{
    _player->Transform().ResetDynamics();
    _visitorMotion->Override(0, 0);
}

void FPMoveJob::Resume(world::GameEntity& entity, park::IAgentController& controller)
{
    if (std::exchange(_paused, false))
        Start(entity, controller);
}

void FPMoveToJob::Steer(FixedVector2 heading)
{
    FixedPointPositionModule& body = _player->Transform();
    if (_player->IsGoalkeeper()) {
        // He keeps facing the pitch, and steps to the side or backwards.
        const FixedVector2 seen = _player->Team().IsHomeTeam ? heading : -heading;
        body.SetVelocity(heading * kRunSpeed * kShareOfKeeper);
        _visitorMotion->Override(seen.X, seen.Y);
    } else {
        const Fixed share = _player->HasBallPossession() ? kShareWithBall : 1;
        body.SetVelocity(heading * kRunSpeed * share);
        _visitorMotion->Override(0, share);
    }
}

// He turns first, because the callback may begin a step that turns him elsewhere.
void FPMoveToJob::OnTargetReached()
{
    if (_lookTarget)
        _player->PhysicsModule().LookAt(*_lookTarget);
    FPMoveJob::OnTargetReached();
}

void FPMoveBackwardsJob::Start(world::GameEntity& entity, park::IAgentController& controller)
{
    FPMoveJob::Start(entity, controller);
    _player->PhysicsModule().LookAt(_player->Position() * 2 - TargetPosition());
}

void FPMoveBackwardsJob::Steer(FixedVector2 heading)
{
    _player->Transform().SetVelocity(heading * kRunSpeed);
    _visitorMotion->Override(0, -1);
}

SpecialCheerJob::SpecialCheerJob(BasePlayerDataProvider& player)
    : SpecialAnimationJob("cheer_special", nullptr, park::Begin::Immediately)
    , _player(&player)
{
}

void SpecialCheerJob::Update(world::GameEntity&, park::IAgentController&, float)
{
    if (_waitFrames-- > 0)
        return;
    _speed = _speed <= Fixed::Tenth * 3 ? 0 : _speed * Fixed::Hundredth * 95;
    _player->Transform().SetVelocity(_player->Transform().Forward() * _speed);
}

void SpecialCheerJob::Stop(world::GameEntity& entity, park::IAgentController& controller)
{
    SpecialAnimationJob::Stop(entity, controller);
    _player->Transform().ResetDynamics();
}

GoalkeeperJumpJob::GoalkeeperJumpJob(FixedVector2 moveTarget, BasePlayerDataProvider& player,
    FixedPointPositionModule& ball, std::function<void()> onSaved)
    : _targetPosition(moveTarget)
    , _player(&player)
    , _ball(&ball)
    , _onSaved(std::move(onSaved))
{
}

void GoalkeeperJumpJob::Start(world::GameEntity&, park::IAgentController& controller)
{
    _player->Transform().Wake();
    _totalDistance = _targetPosition - _player->Position();

    const FixedVector2 velocity = _ball->Velocity();
    const Fixed limit =
        Distance(_ball->Position(), _targetPosition) * MAX_VELOCITY_PER_UNIT * (_onSaved ? 1 : 5);
    if (_onSaved || Length(velocity) < limit)
        _ball->SetVelocity(Normalized(velocity) * limit);

    controller.PlaySpecialAnimation(AnimationName(), OnReport(), park::Begin::Immediately);
}

std::string GoalkeeperJumpJob::AnimationName() const
{
    const int toHisRight = Sign(_totalDistance.X) * (_player->Team().IsHomeTeam ? 1 : -1);
    const std::string base = Length(_totalDistance) <= 1 ? "catch_F" : toHisRight > 0 ? "jump_R" : "jump_L";
    return base + (_onSaved ? "_success" : "_fail");
}

void GoalkeeperJumpJob::Update(world::GameEntity&, park::IAgentController&, float)
{
    ++_framesElapsed;
    const bool isAtHisHands = IsNear(_ball->Position(), _targetPosition, Fixed::Tenth * 2);
    if (_onSaved && (_framesElapsed >= FRAMES_UNTIL_CATCH || isAtHisHands))
        _ball->ResetDynamics();

    FixedPointPositionModule& body = _player->Transform();
    if (!_targetReached && IsNear(body.Position(), _targetPosition, kArrivalTolerance)) {
        _targetReached = true;
        body.ResetDynamics();
        body.SetPosition(_targetPosition);
    }
    if (!_targetReached)
        body.SetVelocity(_totalDistance / kDiveSeconds);

    _isOver = _targetReached && HasReported();
    if (_isOver && _onSaved)
        _onSaved();
}

void GoalkeeperJumpJob::Resume(world::GameEntity& entity, park::IAgentController& controller)
{
    if (std::exchange(_paused, false))
        Start(entity, controller);
}

void GoalkeeperJumpJob::Stop(world::GameEntity&, park::IAgentController&)
{
    _player->Transform().ResetDynamics();
}

}
