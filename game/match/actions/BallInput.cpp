#include "match/actions/BallInput.h"

#include "match/Game.h"
#include "match/GamePieces.h"
#include "match/pieces/GoalBehaviourModule.h"
#include "match/pieces/PlayerBehaviourModule.h"
#include "match/pieces/PlayerDataProvider.h"
#include "park_view/marks/PreviewMessages.h"
#include "world/GameEntity.h"

namespace match {
namespace {

using club::PlayerStat;

constexpr Fixed kHalf = Fixed::Tenth * 5;
constexpr Fixed kVarianceAngle = 10; // Degrees, from one side of the cone to the other.
constexpr Fixed kWidestZone = 8;
// A pass is aimed at this share of the way to a team-mate. A harder one can roll past him while he arrives.
constexpr Fixed kShareOfWay = Fixed::Tenth * 8;

struct ConeColours {
    engine::Colour Start, Middle, End;
};
constexpr ConeColours kPassCone{{0, 1, 0, 1}, {1, 0.9215686f, 0.0156863f, 1}, {1, 0, 0, 1}};
constexpr ConeColours kShotCone{{0, 0, 1, 1}, {0, 0.5f, 1, 1}, {0, 1, 1, 1}};

Fixed ShareOfStat(const club::VOPlayer& player, PlayerStat stat)
{
    return Fixed(StatOf(player, stat)) / kMaxStat;
}

}

BallInput::BallInput(BasePlayerDataProvider& player)
    : Target(player.Position())
    , _player(&player.Real())
    , _startsAtGhost(player.Data().IsGhost)
    , _start(player.Position())
    , _originalRotation(player.Transform().Rotation())
{
}

void BallInput::TakeOver(const BallInput& other)
{
    Target = other.Target;
    _startsAtGhost = other._startsAtGhost;
    _start = other._start;
    _originalRotation = other._originalRotation;
}

// A kick over less than half the range is exact, and so is every kick of the tutorial.
Fixed BallInput::Spread(FixedVector2 position, FixedVector2 target, int skill) const
{
    const Fixed distance = Distance(position, target);
    const Fixed share = distance / MaxDistance();
    if (share < kHalf || _player->Game().IsTutorial())
        return 0;
    const Fixed spread = engine::Tan(kVarianceAngle / 2 * Fixed::Pi / 180) * distance * share;
    return spread * std::max(kMaxStat - skill, 0) / kMaxStat;
}

void BallInput::SetMove(FixedVector2 target, std::optional<FixedVector2> overridePosition)
{
    _start = overridePosition.value_or(_start);
    Target = RestrictDistance(target, _start, MaxDistance());
    if (const auto kicker = _startsAtGhost ? _player->GetGhost() : _player)
        kicker->PhysicsModule().LookAt(target);
    UpdatePreview();
}

void BallInput::UpdatePreview()
{
    if (!_previewBallEntity)
        return;
    MovePreview();
    const ConeColours& colours = Kind() == ActiveBallInput::Shoot ? kShotCone : kPassCone;
    _player->Game().Bus().Publish(park_view::ShowConeMessage{this, ToWorld(_start), 0,
        2 * static_cast<float>(GetTargetVariance(_start, Target)), static_cast<float>(GetDistance()),
        ToWorld(Target), static_cast<float>(MaxDistance()), colours.Start, colours.Middle, colours.End,
        static_cast<float>(ShownCarry()), static_cast<float>(BallOffsetY)});
}

// Returns how many times as far as its target the ball is shown to roll. The preview ends at the first
// team-mate who takes the pass, in the net, or as far beyond a line, so that it stays in view.
Fixed BallInput::ShownCarry() const
{
    constexpr FixedVector2 kBeyond{1, Fixed::Tenth * 18};
    const FixedVector2 least = PitchDimension.Min() - kBeyond, most = PitchDimension.Max() + kBeyond;
    const FixedVector2 way = Target - _start;
    Fixed carry(EstBallDistanceFactor);
    if (way.X != 0)
        carry = std::min(carry, ((way.X > 0 ? most : least).X - _start.X) / way.X);
    if (way.Y != 0)
        carry = std::min(carry, ((way.Y > 0 ? most : least).Y - _start.Y) / way.Y);
    carry = std::max(carry, Fixed(0));

    const Game& game = _player->Game();
    for (const auto& mate : game.GetEntitesForTeam(_player->Team())) {
        if (Kind() != ActiveBallInput::Pass || mate == _player || way == FixedVector2())
            continue;
        const FixedVector2 toMate = mate->PlannedPosition() - _start;
        const Fixed share = Dot(toMate, way) / Dot(way, way);
        if (share > 0 && Distance(toMate, way * share) < mate->PhysicsModule().BallReach())
            carry = std::min(carry, share);
    }
    for (const auto& team : game.GetTeams()) {
        if (const auto net = game.GetGoalForTeam(*team).MeetSideNet(_start, _start + way * carry))
            return std::max(Distance(_start, *net) - BallOffsetY, Fixed(0)) / GetDistance();
    }
    return carry;
}

void BallInput::MovePreview()
{
    const FixedVector2 rest = _start + (Target - _start) * ShownCarry();
    _arrow->Position = ToWorld(_start);
    _arrow->Target = ToWorld(rest);
    _previewBallEntity->GetModule<FixedPointPositionModule>()->SetPosition(rest);
}

void BallInput::StartPreview()
{
    if (!_previewBallEntity) {
        _arrow = engine::MakeRef<park_view::PlayerArrow>();
        _previewBallEntity = _player->Game().Pieces().AddGhostBall(Target);
    }
    MovePreview();
    _player->Game().Bus().Publish(park_view::ShowArrowMessage{this, _arrow});
}

void BallInput::StopPreview()
{
    if (!_previewBallEntity)
        return;
    Game& game = _player->Game();
    game.Bus().Publish(park_view::HideArrowMessage{this, std::exchange(_arrow, nullptr)});
    game.Bus().Publish(park_view::HideConeMessage{this});
    game.Pieces().RemoveGhost(std::exchange(_previewBallEntity, nullptr));
}

void BallInput::Reset()
{
    if (const auto kicker = _startsAtGhost ? _player->GetGhost() : _player)
        kicker->PhysicsModule().SetRotation(_originalRotation);
}

void BallInput::Execute(Callback callback)
{
    if (_player->HoldsBall())
        _player->PhysicsModule().Kick(
            Kind(), ModifyTargetByVariance(_player->Position()), std::move(callback));
    else if (callback)
        callback();
}

// The ball strays sideways by an even share of the spread. An exact kick draws nothing.
FixedVector2 BallInput::ModifyTargetByVariance(FixedVector2 playerPosition) const
{
    const Fixed spread = GetTargetVariance(playerPosition, Target);
    if (spread == 0)
        return Target;
    engine::FixedRandom& random = _player->Game().Pitch().Random;
    const Fixed share = random.Value();
    const Fixed side = random.Value();
    const FixedVector2 normal = Normalized(Rotate(Target - playerPosition, 90));
    return Target + (side < kHalf ? -normal : normal) * spread * share;
}

Fixed PassBallInput::CalcMaxDistance(const club::VOPlayer& player)
{
    return Fixed::Tenth * 78 + Fixed::Hundredth * 432 * ShareOfStat(player, PlayerStat::Passing);
}

void PassBallInput::SetMove(FixedVector2 target, std::optional<FixedVector2> overridePosition)
{
    _receiver = nullptr;
    BallInput::SetMove(target, overridePosition);
}

void PassBallInput::SetReceiver(BasePlayerDataProvider& teamMate)
{
    _receiver = &teamMate.Real();
    BallInput::SetMove(TargetForReceiver());
}

void PassBallInput::FollowReceiver()
{
    if (_receiver && RestrictDistance(TargetForReceiver(), Start(), MaxDistance()) != Target)
        BallInput::SetMove(TargetForReceiver());
}

// A keeper's pass to one who is near goes on beyond him.
FixedVector2 PassBallInput::TargetForReceiver() const
{
    const FixedVector2 place = _receiver->PlannedPosition();
    const Fixed distance = Distance(Start(), place);
    const Fixed least = Player().IsGoalkeeper() ? MinDistanceGoalkeeper + Fixed::Tenth : 0;
    return distance > 0 ? Start() + (place - Start()) / distance * std::max(distance * kShareOfWay, least)
                        : place;
}

engine::Ref<GameInput> PassBallInput::Copy() const
{
    const auto copy = CopyAs<PassBallInput>();
    copy->_receiver = _receiver;
    return copy;
}

Fixed PassBallInput::MaxDistance() const { return CalcMaxDistance(*Player().Data().Player); }

Fixed PassBallInput::GetTargetVariance(FixedVector2 position, FixedVector2 target) const
{
    return Spread(position, target, Player().Stat(PlayerStat::Passing));
}

Fixed ShootBallInput::CalcMaxDistance(const club::VOPlayer& player)
{
    const Fixed least = Fixed::Hundredth * 672;
    return least + least * ShareOfStat(player, PlayerStat::Passing);
}

Fixed ShootBallInput::MaxDistance() const { return CalcMaxDistance(*Player().Data().Player); }

Fixed ShootBallInput::GetTargetVariance(FixedVector2 position, FixedVector2 target) const
{
    return Spread(position, target, Player().Stat(PlayerStat::Shooting));
}

Fixed KickoffInput::GetPassMaxDistance(int level)
{
    return Fixed::Tenth * 65 + Fixed::Tenth * 45 * (Fixed(level) / kMaxStat);
}

Fixed KickoffInput::MaxDistance() const
{
    return GetPassMaxDistance(kMaxStat) + Fixed::Tenth * 17 * Player().Stat(PlayerStat::Kickout);
}

void KickoffInput::SetMove(FixedVector2 target, std::optional<FixedVector2> overridePosition)
{
    BallInput::SetMove(target, overridePosition);
    if (!_impactZone)
        return;
    Target = RestrictDistance(RestrictPlayArea(Target), Start(), MaxDistance());
    ShowZone();
}

// The worse he kicks, the farther from the lines he has to aim.
FixedVector2 KickoffInput::RestrictPlayArea(FixedVector2 target) const
{
    const Fixed margin =
        Fixed(kMaxStat + 1 - std::clamp(Player().Stat(PlayerStat::Kickout), 0, kMaxStat)) / 2;
    const FixedVector2 min = PitchDimension.Min(), max = PitchDimension.Max();
    return {std::clamp(target.X, min.X + margin, max.X - margin),
        std::clamp(target.Y, min.Y + margin, max.Y - margin)};
}

Fixed KickoffInput::ZoneRadius(FixedVector2 start) const
{
    return Distance(start, Target) / MaxDistance() * kWidestZone;
}

void KickoffInput::ShowZone()
{
    *_impactZone = {ToWorld(Start()), ToWorld(Target), static_cast<float>(ZoneRadius(Start())),
        static_cast<float>(MaxDistance())};
    Player().Game().Bus().Publish(park_view::ShowImpactZoneMessage{this, _impactZone});
}

void KickoffInput::StartPreview()
{
    if (!_impactZone)
        _impactZone = engine::MakeRef<park_view::ImpactZoneData>();
    if (Target != Start())
        ShowZone();
}

void KickoffInput::StopPreview()
{
    if (std::exchange(_impactZone, nullptr))
        Player().Game().Bus().Publish(park_view::HideImpactZoneMessage{this});
}

// It always draws twice, and comes down within half the radius of its zone.
FixedVector2 KickoffInput::ModifyTargetByVariance(FixedVector2 playerPosition) const
{
    engine::FixedRandom& random = Player().Game().Pitch().Random;
    const Fixed angle = Fixed::Pi * 2 * random.Value();
    const Fixed radius = random.Range(Fixed(0), ZoneRadius(playerPosition) / 2);
    return Target + FixedVector2{engine::Cos(angle), engine::Sin(angle)} * radius;
}

}
