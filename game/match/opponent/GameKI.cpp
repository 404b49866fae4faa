#include "match/opponent/GameKI.h"

#include "app/Launch.h"
#include "club/TeamFormationHelper.h"
#include "match/actions/BallInput.h"
#include "match/opponent/OpponentSearches.h"
#include "match/pieces/BallBehaviourModule.h"
#include "match/pieces/PlayerDataProvider.h"

#include <algorithm>
#include <random>

namespace match {
namespace {

using Player = BasePlayerDataProvider;
using Run = engine::Ref<PlayerMoveInput>;

constexpr Fixed kRollingFactor{BallInput::EstBallDistanceFactor};
constexpr FixedVector2 kPitchSize = PitchDimension.Max() - PitchDimension.Min();

// Where the field players of the away side go in an attack, by their numbers from 1. The places are shares of
// the pitch, counted from the attacked end.
struct GoodSpot {
    double Across, Along;
    int Scatter;
};
constexpr GoodSpot kGoodSpots[] = {
    {1.0 / 3, 1.0 / 2, 4},
    {2.0 / 3, 1.0 / 2, 4},
    {1.0 / 2, 1.0 / 5, 3},
    {1.0 / 3, 1.0 / 6, 3},
    {2.0 / 3, 1.0 / 7, 3},
};

}

// The making of one plan. Later decisions see the runs that earlier ones have planned.
class GameKI::TurnPlan {
public:
    TurnPlan(GameKI& computer, Game& game, const GameTeam& side)
        : _computer(computer)
        , _random(computer._random)
        , _game(game)
        , _side(side)
        , _search(game, side, _actions, _random, computer._failByDifficulty)
        , _holder(game.GetPlayerWithBallPossession())
        , _ball(game.GetBall()->Position())
    {
    }

    // The holder of the ball comes last, so that he knows where the others will be.
    Actions Make()
    {
        const auto leader =
            _holder ? _holder : _search.ClosestPlayerToPosition(_ball, _game.GetFootballers());
        const bool attacks = &leader->Team() == &_side;
        const auto chaser = _search.ClosestPlayerToPosition(_ball, _search.Own);
        for (const auto& player : _search.Own) {
            if (player == _holder)
                continue;
            if (player->IsGoalkeeper())
                _actions.push_back(GuardGoal(*player));
            else if (player == chaser && !_holder)
                _actions.push_back(MoveTowards(*player, _ball));
            else if (player == chaser && !attacks)
                _actions.push_back(AnticipateOrTackle(*player, *_holder));
            else
                _actions.push_back(attacks ? Attack(*player) : Defend(*player));
        }
        if (_holder && attacks && _holder->IsGoalkeeper())
            ClearBall(*_holder);
        else if (_holder && attacks)
            _actions.push_back(CarryBall(*_holder));
        return std::move(_actions);
    }

private:
    Run GuardGoal(Player& keeper)
    {
        const int direction = EitherSide();
        return MoveTowards(
            keeper, _search.OwnGoal + FixedVector2{_random.Value() * Fixed(2.5) * direction, 0});
    }

    void ClearBall(Player& keeper)
    {
        const auto receiver = _search.GetLeastCoveredPlayer(keeper.Position(), kPitchSize.Y / 2);
        if (!receiver)
            return;
        const FixedVector2 target = _search.PlannedPosition(*receiver);
        if (Distance(keeper.Position(), receiver->Position()) > PassReach(keeper))
            _actions.push_back(Kick<KickoffInput>(keeper, target));
        else
            _actions.push_back(Kick<PassBallInput>(keeper, target));
    }

    Run Defend(Player& player)
    {
        if (_holder)
            return MarkNearest(player, player.Position());
        const world::Cell spot = club::TeamFormationHelper::GetIngamePositions(
            club::TeamFormation::Formation212, _side.IsHomeTeam)[_search.GetPlayerNumber(player)];
        return MoveTowards(player, {spot.X(), spot.Y()});
    }

    // The one who is nearest to his own goal stays back.
    Run Attack(Player& player)
    {
        if (_search.ClosestPlayerToPosition(_search.OwnGoal, _search.Own, {_holder}).Get() == &player)
            return MarkNearest(player, _search.OwnGoal);
        return MoveToGoodPosition(player);
    }

    // He shoots, or passes and runs on, or dribbles and then passes if he can.
    engine::Ref<GameInput> CarryBall(Player& carrier)
    {
        const auto chain = engine::MakeRef<ChainInput>();
        if (const auto best = BestPlaced(carrier, carrier.Position())) {
            if (best.Get() == &carrier)
                return Shoot(carrier);
            chain->AddInput(Kick<PassBallInput>(carrier, _search.PlannedPosition(*best)));
            chain->AddInput(MoveToGoodPosition(carrier));
            return chain;
        }
        const Run dribble = MoveTowardsGoal(carrier);
        chain->AddInput(dribble);
        if (const auto receiver = BestPlaced(carrier, dribble->Target))
            chain->AddInput(
                Kick<PassBallInput>(carrier, _search.PlannedPosition(*receiver), dribble->Target));
        return chain;
    }

    // Returns who should shoot: the carrier, a team-mate whom his pass from there reaches, or nobody.
    engine::Handle<Player> BestPlaced(const Player& carrier, FixedVector2 from)
    {
        for (const auto& player : _search.GetPlayersInShootingPosition(carrier, from)) {
            if (player.Get() == &carrier
                || Distance(_search.PlannedPosition(*player), from) < PassReach(carrier))
                return player;
        }
        return nullptr;
    }

    Run MoveToGoodPosition(Player& player)
    {
        const GoodSpot& spot = kGoodSpots[std::clamp(_search.GetPlayerNumber(player), 1, 5) - 1];
        const Fixed along(_side.IsHomeTeam ? 1 - spot.Along : spot.Along);
        const FixedVector2 place =
            PitchDimension.Min() + FixedVector2{kPitchSize.X * Fixed(spot.Across), kPitchSize.Y * along};
        return MoveTowards(player, place + InsideUnitCircle() * spot.Scatter);
    }

    // This is the one draw of a plan that comes from the match's random numbers.
    Run MoveTowardsGoal(Player& carrier)
    {
        const Fixed angle = _game.Pitch().Random.Value() * 90 - 45;
        const FixedVector2 way = Rotate(_search.AttackedGoal - carrier.Position(), angle);
        return MoveTowards(carrier, carrier.Position() + way, _computer.Dribbles);
    }

    // No two footballers mark the same opponent.
    Run MarkNearest(Player& player, FixedVector2 position)
    {
        _marked.push_back(_search.ClosestPlayerToPosition(position, _search.Others, _marked));
        return Anticipate(player, *_marked.back());
    }

    // A careless marker goes where the opponent's run begins, or too far behind one who has no plan.
    Run Anticipate(Player& player, const Player& target)
    {
        FixedVector2 careful = target.Position(), careless = careful;
        if (!target.GetInput()) {
            careless += Normalized(_search.OwnGoal - careful) * _random.Range(Fixed(1.5), Fixed(7));
        } else if (const auto run = target.GetInput()->First<PlayerMoveInput>()) {
            careful = run->Target;
            careless = run->Position;
        } else {
            return MoveTowards(player, careful);
        }
        const FixedVector2 error = InsideUnitCircle() * (Fixed(10 - _computer._difficulty) / 4 + 1);
        return MoveTowards(
            player, (_random.Value() <= _computer._failByDifficulty ? careless : careful) + error);
    }

    // He runs into the way of a kick that the holder makes at once, and straight to a holder who stands for a
    // second turn.
    Run AnticipateOrTackle(Player& player, const Player& holder)
    {
        if (StandsAgain(holder))
            return MoveTowards(player, holder.Position());
        const auto& plan = holder.GetInput();
        const auto kick =
            plan && !plan->Inputs().empty() ? engine::RefCast<BallInput>(plan->Inputs().front()) : nullptr;
        if (!kick)
            return Anticipate(player, holder);
        const Fixed share = _random.Range(Fixed(0.5), Fixed(1.5));
        return MoveTowards(player, holder.Position() + (kick->Target - holder.Position()) * share);
    }

    // Only the side that plans last sees that he has no plan. Nobody can tackle a keeper.
    bool StandsAgain(const Player& holder) const
    {
        const auto& plan = holder.GetInput();
        return &_side == &_game.OpponentTeam() && (!plan || plan->Inputs().empty()) && !holder.IsGoalkeeper()
            && _computer._holdersPlace == holder.Position();
    }

    // He aims between 1 and 1.8 beside the middle of the goal.
    engine::Ref<GameInput> Shoot(Player& shooter)
    {
        const int direction = EitherSide();
        const FixedVector2 aim =
            _search.AttackedGoal + FixedVector2{_random.Range(Fixed(1), Fixed(1.8)) * direction, 0};
        return Kick<ShootBallInput>(shooter,
            shooter.Position() + Normalized(aim - shooter.Position()) * (_computer._difficulty + 10));
    }

    static Run MoveTowards(Player& player, FixedVector2 target, Carrying carrying = Carrying::Nothing)
    {
        const auto run = engine::MakeRef<PlayerMoveInput>(player, carrying);
        run->SetMove(player.Position(), target);
        return run;
    }

    template <class Input>
    static engine::Ref<GameInput> Kick(
        Player& player, FixedVector2 target, std::optional<FixedVector2> from = {})
    {
        const auto kick = engine::MakeRef<Input>(player);
        kick->SetMove(target, from);
        return kick;
    }

    static Fixed PassReach(const Player& player)
    {
        return PassBallInput::CalcMaxDistance(*player.Data().Player) * kRollingFactor;
    }

    int EitherSide() { return _random.Value() > Fixed(0.5) ? -1 : 1; }

    FixedVector2 InsideUnitCircle()
    {
        const FixedVector2 direction = Forward(_random.Value() * 360);
        return direction * Sqrt(_random.Value());
    }

    const GameKI& _computer;
    engine::FixedRandom& _random;
    Game& _game;
    const GameTeam& _side;
    Actions _actions;
    OpponentSearches _search;
    const engine::Handle<Player> _holder;
    const FixedVector2 _ball;
    Footballers _marked;
};

GameKI::GameKI(int difficulty, uint32_t seed)
    : _difficulty(std::clamp(difficulty, 0, 9))
    , _failByDifficulty(1 - Fixed(difficulty) / 10)
    , _random(seed)
{
}

GameKI::GameKI(int difficulty)
    : GameKI(difficulty, std::random_device()())
{
}

void GameKI::SetDisabled(bool disabled) { _disabled = disabled && app::Launch::Current.IsDevelopment; }

Actions GameKI::CreateOpponentActions(Game& game, const GameTeam& side)
{
    if (_disabled)
        return {};
    Actions plan = TurnPlan(*this, game, side).Make();
    const auto holder = game.GetPlayerWithBallPossession();
    _holdersPlace = holder ? std::optional(holder->Position()) : std::nullopt;
    return plan;
}

}
