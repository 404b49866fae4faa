#include "match/pieces/PlayerBehaviourModule.h"

#include "match/Game.h"
#include "match/GameSimulator.h"
#include "match/pieces/BallBehaviourModule.h"
#include "match/pieces/FootballerJobs.h"
#include "match/pieces/GoalBehaviourModule.h"
#include "match/pieces/PlayerDataProvider.h"
#include "park/agents/AnimationModule.h"
#include "park/agents/BehaviourJobs.h"
#include "world/GameEntity.h"

#include <algorithm>

namespace match {
namespace {

constexpr Fixed kTeamMateDistance = 2;
constexpr int kMostRestrictions = 11;
constexpr std::string_view kTackleArea = "playerTackleArea";

// Where runs may end. An area is its rectangle moved by the width of the ball, not shrunk by it.
struct Area {
    FixedVector2 Min, Max;

    Area(const PitchRectangle& rectangle, Fixed shiftY)
    {
        const Fixed margin = BallOffsetY * 2;
        Min = rectangle.Min() + FixedVector2{margin, margin + shiftY};
        Max = rectangle.Max() + FixedVector2{margin, margin + shiftY};
    }

    FixedVector2 Clamp(FixedVector2 point) const
    {
        return {std::clamp(point.X, Min.X, Max.X), std::clamp(point.Y, Min.Y, Max.Y)};
    }
    bool Contains(FixedVector2 point) const { return Clamp(point) == point; }
};

Area PlayArea() { return {PitchDimension, 0}; }

Area KeeperArea(const GameTeam& team)
{
    const Fixed otherEnd(PitchDimension.Height - GoalkeeperAreaDimension.Height);
    return {GoalkeeperAreaDimension, team.IsHomeTeam ? 0 : otherEnd};
}

// Footballers run through each other. They have the ball's drag, or a held ball would slip away.
engine::BodyDefinition Circle(Fixed radius, const char* layer, std::string_view tag)
{
    return {.Outline = engine::Shape::Circle(radius),
        .Layer = layer,
        .Tag = std::string(tag),
        .Drag = 1,
        .IsTrigger = true};
}

}

BasePlayerBehaviourModule::BasePlayerBehaviourModule(
    engine::Handle<FixedPointPositionModule> rootPosition, BasePlayerDataProvider& player)
    : PhysicsListenerModule(rootPosition, player.Data().Game)
    , _player(&player)
{
}

park::AgentModule& BasePlayerBehaviourModule::Agent() const
{
    if (!_agent)
        _agent = Owner()->GetModule<park::AgentModule>();
    return *_agent;
}

park::AnimationModule& BasePlayerBehaviourModule::Animation() const
{
    return *Owner()->GetModule<park::AnimationModule>();
}

void BasePlayerBehaviourModule::MoveToPosition(
    FixedVector2 position, Callback onTargetReached, bool backwards)
{
    if (_player->IsGoalkeeper())
        SetRotation(_player->Team().IsHomeTeam ? 0 : 180);
    else
        LookAt(position);
    _resume = [=, this] { MoveToPosition(position, onTargetReached, backwards); };
    engine::Ref<FPMoveJob> run;
    if (backwards)
        run = engine::MakeRef<FPMoveBackwardsJob>(position, *_player, Finishing(onTargetReached));
    else
        run = engine::MakeRef<FPMoveToJob>(position, *_player, Finishing(onTargetReached));
    Agent().AddBehaviourJob(run, park::CurrentJobIs::Cancelled);
}

void BasePlayerBehaviourModule::Kick(ActiveBallInput kind, FixedVector2 target, Callback callback)
{
    LookAt(target);
    _game->GetBall()->UsingBall = true;
    _kick = {kind, target};
    _resume = callback;
    const char* const animation = kind == ActiveBallInput::Shoot ? "ready_shoot" : "ready_pass";
    Agent().AddBehaviourJob(engine::MakeRef<park::SpecialAnimationJob>(
        animation, animation::kDefaultState, Finishing(callback), park::Begin::Immediately));
}

// Returns what ends the running action and then calls the callback.
BasePlayerBehaviourModule::Callback BasePlayerBehaviourModule::Finishing(Callback callback)
{
    return [self = engine::Handle(this), callback] {
        if (!self || !self->_game || self->_game->IsEnded())
            return;
        self->_resume = nullptr;
        self->DropKick();
        if (callback)
            callback();
    };
}

BasePlayerBehaviourModule::Callback BasePlayerBehaviourModule::Interrupt()
{
    Agent().DropJobs();
    Animation().Reset();
    ResetForce();
    DropKick();
    return std::exchange(_resume, nullptr);
}

void BasePlayerBehaviourModule::DropKick()
{
    if (!std::exchange(_kick, std::nullopt))
        return;
    _game->GetBall()->UsingBall = false;
    _game->GetBall()->PictureJoint = nullptr;
}

void BasePlayerBehaviourModule::AttachBallToEntity()
{
    if (_kick)
        _game->GetBall()->PictureJoint = BallJoint;
}

void BasePlayerBehaviourModule::DetachBallFromEntity()
{
    const std::optional<PendingKick> kick = _kick;
    DropKick();
    if (kick && _player->HoldsBall())
        _game->Simulator().ReleaseBall(*_player, kick->Kind, kick->Target);
}

void BasePlayerBehaviourModule::LookAtFromPosition(FixedVector2 position, FixedVector2 target)
{
    if (target != position)
        SetRotation(RotationTowards(position, target));
}

void BasePlayerBehaviourModule::SetRotation(Fixed degrees)
{
    RootPosition().SetRotation(degrees);
    if (_player->HoldsBall())
        _game->GetBall()->OnPlayerRotationChanged(RootPosition());
}

bool BasePlayerBehaviourModule::IsInGoalArea(FixedVector2 target) const
{
    return KeeperArea(_player->Team()).Contains(target);
}

bool BasePlayerBehaviourModule::GoalInReach(Fixed distanceFactor) const
{
    const FixedVector2 goal = _game->GetGoalForTeam(_game->OtherTeam(_player->Team())).Position();
    const int thirds = (_player->Stat(club::PlayerStat::Shooting) + 2) / 3;
    return Distance(goal, _player->Position()) <= Fixed(2 + 3 * thirds) * distanceFactor;
}

// Two footballers tackle each other at most once a turn, whoever of them has the ball.
void BasePlayerBehaviourModule::OnTriggerEnter(const Collision& collision)
{
    if (collision.OtherTag != kTackleArea || !_game->HasFlag(TurnFlags::Executing))
        return;
    const auto other = collision.Other->Footballer();
    const bool hasMet = std::ranges::find(_playerCollisions, other) != _playerCollisions.end();
    if (hasMet || (!_player->HoldsBall() && !other->HoldsBall()))
        return;
    _playerCollisions.push_back(other);
    if (other->HoldsBall())
        _game->Simulator().TriggerTackle(*_player, *other);
}

std::vector<engine::BodyDefinition> PlayerBehaviourModule::Shapes() const
{
    return {Circle(PlayerCatchRadius, "Player", kTackleArea)};
}

FixedVector2 PlayerBehaviourModule::RestrictToPlayArea(
    FixedVector2 target, FixedVector2 position, Fixed maxDistance) const
{
    for (int pass = 0; pass < kMostRestrictions; ++pass) {
        target = PlayArea().Clamp(target);
        if (!KeepAwayFromTeamMates(target))
            break;
    }
    // A team-mate on the line may have pushed the target out again.
    target = PlayArea().Clamp(target);

    const FixedVector2 way = target - position;
    const Fixed length = std::min(maxDistance, Length(way) + 1);
    for (const auto& team : _game->GetTeams()) {
        if (const auto hit = _game->GetGoalForTeam(*team).Raycast(position, way, length))
            return PlayArea().Clamp(*hit - Normalized(*hit - position));
    }
    return target;
}

// Returns whether it moved the target. A team-mate with a ghost counts where the ghost stands.
bool PlayerBehaviourModule::KeepAwayFromTeamMates(FixedVector2& target) const
{
    const FixedVector2 before = target;
    for (const auto& mate : _game->GetEntitesForTeam(_player->Team())) {
        if (mate == _player)
            continue;
        const auto ghost = mate->GetGhost();
        const FixedVector2 place = ghost ? ghost->Position() : mate->Position();
        if (ExactSquare(target - place) < ExactSquare(kTeamMateDistance))
            target = place + Normalized(target - place) * kTeamMateDistance;
    }
    return target != before;
}

FixedVector2 PlayerBehaviourModule::NearestInPlayArea(FixedVector2 target) const
{
    return PlayArea().Clamp(target);
}

// His body meets the ball's holder; only the circle of his reach meets the ball.
std::vector<engine::BodyDefinition> GoalkeeperBehaviourModule::Shapes() const
{
    return {Circle(PlayerCatchRadius, "Goalkeeper", kTackleArea),
        Circle(CatchRadius(), "GoalkeeperReach", "reach")};
}

Fixed GoalkeeperBehaviourModule::CatchRadius() const
{
    return 1 + Fixed::Tenth * _player->Stat(club::PlayerStat::Diving);
}

FixedVector2 GoalkeeperBehaviourModule::RestrictToPlayArea(FixedVector2 target, FixedVector2, Fixed) const
{
    return NearestInPlayArea(target);
}

FixedVector2 GoalkeeperBehaviourModule::NearestInPlayArea(FixedVector2 target) const
{
    return KeeperArea(_player->Team()).Clamp(target);
}

}
