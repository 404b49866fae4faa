#include "park/walking/MoveToJob.h"

#include "world/GameEntity.h"

#include <algorithm>
#include <cmath>

namespace park {
namespace {

constexpr float kWalkSpeed = 1.5f, kRunSpeed = 3.5f; // cells a second

// At this velocity of footballer.animator, the feet of a figure of size 1 do not slide at that speed.
struct Gait {
    float CellsPerSecond;
    float Velocity;
};
constexpr Gait kGaits[] = {{0, 0}, {0.93f, 0.3f}, {1.5f, 0.44f}, {2, 0.54f}, {2.92f, 0.66f}};

float VelocityFor(float speed)
{
    const Gait* const above = std::ranges::upper_bound(kGaits, speed, {}, &Gait::CellsPerSecond);
    const Gait& below = *std::prev(above);
    if (above == std::end(kGaits))
        return below.Velocity;
    const float share = (speed - below.CellsPerSecond) / (above->CellsPerSecond - below.CellsPerSecond);
    return std::lerp(below.Velocity, above->Velocity, share);
}

}

MoveToJob::MoveToJob(const glm::vec3& moveTarget, MoveSpeed speed,
    std::function<void()> targetReachedCallback, const LookTarget& lookTarget)
    : _finalGoal(moveTarget)
    , _speed(speed)
    , _lookTarget(lookTarget)
    , _onTargetReached(std::move(targetReachedCallback))
{
}

engine::Ref<MoveToJob> MoveToJob::Exact(const glm::vec3& moveTarget, const LookTarget& lookTarget)
{
    const auto job = engine::MakeRef<MoveToJob>(moveTarget, MoveSpeed::Walk, nullptr, lookTarget);
    job->_distanceVarianceToTargetPosition = 0.001f;
    return job;
}

void MoveToJob::Start(world::GameEntity& entity, IAgentController&)
{
    _walker = entity.GetModule<WalkerModule>();
    _visitorMotion = entity.GetModule<VisitorMotionModule>();
}

void MoveToJob::Update(world::GameEntity& entity, IAgentController& controller, float seconds)
{
    _visitorMotion->Override(0, 0);
    if (_paused || !GetReady(controller))
        return;
    const std::optional<glm::vec3> waypoint = GetNextTargetPosition();
    if (DoneForced)
        return;
    if (waypoint || _walker->DistanceTo(_finalGoal) > _distanceVarianceToTargetPosition) {
        const float speed = _speed == MoveSpeed::Run ? kRunSpeed : kWalkSpeed;
        ApplyMotion(waypoint.value_or(_finalGoal), ModifyMotion(speed), seconds);
    } else if (!_lookTarget || _walker->TurnTowards(*_lookTarget, seconds)) {
        OnTargetReached(entity, controller);
    }
}

// Returns whether he can walk. An animation that was under way may still lead him into another state.
bool MoveToJob::GetReady(IAgentController& controller)
{
    const animation::AutoAnimationController& figure = controller.AAC();
    if (figure.CurrentStateName() == animation::kDefaultState)
        return !figure.Player().CurrentAnimation() && !figure.Player().PendingAnimation();
    if (!std::exchange(*_awaitsState, true))
        controller.SetVisualState(
            animation::kDefaultState, [awaits = _awaitsState](AnimationResult) { *awaits = false; });
    return false;
}

// The direction stays 0, because any other shows a keeper's side steps.
void MoveToJob::ApplyMotion(const glm::vec3& target, float speed, float seconds)
{
    _visitorMotion->Override(0, engine::Fixed(VelocityFor(speed / _walker->Size)));
    _walker->TurnTowards(target, seconds);
    _walker->StepTowards(target, speed * seconds);
}

void MoveToJob::OnTargetReached(world::GameEntity&, IAgentController&)
{
    _targetReached = true;
    if (const std::function<void()> callback = std::exchange(_onTargetReached, nullptr))
        callback();
}

// The callback goes at once, because it may hold a claim on a spot.
void MoveToJob::OnMoveCanceled()
{
    DoneForced = true;
    _onTargetReached = nullptr;
}

void MoveToJob::Stop(world::GameEntity& entity, IAgentController&)
{
    if (!_targetReached)
        OnMoveCanceled();
    entity.GetModule<VisitorMotionModule>()->Override(0, 0);
}

void MoveToJob::Pause(world::GameEntity&, IAgentController&) { _paused = true; }

void MoveToJob::Resume(world::GameEntity& entity, IAgentController& controller)
{
    if (std::exchange(_paused, false))
        Start(entity, controller);
}

void MoveToAndPlayAnimationJob::OnTargetReached(world::GameEntity& entity, IAgentController& controller)
{
    MoveToJob::OnTargetReached(entity, controller);
    if (!_animationName.empty())
        controller.PlaySpecialAnimation(_animationName, nullptr, Begin::InTurn);
}

void MoveToAndSetStateJob::OnTargetReached(world::GameEntity& entity, IAgentController& controller)
{
    MoveToJob::OnTargetReached(entity, controller);
    controller.SetVisualState(_targetState);
}

}
