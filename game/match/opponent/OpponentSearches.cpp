#include "match/opponent/OpponentSearches.h"

#include "match/actions/BallInput.h"
#include "match/actions/PlayerMoveInput.h"
#include "match/pieces/PlayerDataProvider.h"

#include <algorithm>

namespace match {

OpponentSearches::OpponentSearches(
    Game& game, const GameTeam& side, const Actions& actions, engine::FixedRandom& random, Fixed fail)
    : Own(game.GetEntitesForTeam(side))
    , Others(game.GetEntitesForTeam(game.OtherTeam(side)))
    , OwnGoal(side.IsHomeTeam ? kHomeGoalPosition : kAwayGoalPosition)
    , AttackedGoal(side.IsHomeTeam ? kAwayGoalPosition : kHomeGoalPosition)
    , _actions(actions)
    , _random(random)
    , _failByDifficulty(fail)
{
}

OpponentSearches::Footballer OpponentSearches::ClosestPlayerToPosition(
    FixedVector2 position, const Footballers& candidates, const Footballers& excludePlayers)
{
    Footballer best;
    Fixed bestDistance;
    for (const Footballer& player : candidates) {
        if (player->IsGoalkeeper() || std::ranges::count(excludePlayers, player))
            continue;
        const Fixed distance = Distance(player->Position(), position);
        if (!best || distance < bestDistance) {
            best = player;
            bestDistance = distance;
        }
    }
    return best;
}

FixedVector2 OpponentSearches::PlannedPosition(const BasePlayerDataProvider& player) const
{
    if (&player.Team() != &Own.front()->Team())
        return player.PlannedPosition();
    for (const engine::Ref<GameInput>& action : _actions) {
        const auto run = engine::RefCast<PlayerMoveInput>(action);
        if (run && &run->Player() == &player)
            return run->Target;
    }
    return player.Position();
}

int OpponentSearches::GetOpponentsInBetween(FixedVector2 position, FixedVector2 goalPosition) const
{
    const FixedVector2 way = goalPosition - position;
    return static_cast<int>(std::ranges::count_if(Others, [&](const Footballer& opponent) {
        if (opponent->IsGoalkeeper())
            return false;
        const FixedVector2 place = PlannedPosition(*opponent);
        const Fixed along = Dot(place - position, way);
        return along > 0 && along < Dot(way, way)
            && Distance(place, NearestPointOnLine(position, way, place)) <= PlayerCatchRadius + BallOffsetY;
    }));
}

OpponentSearches::Footballer OpponentSearches::GetLeastCoveredPlayer(FixedVector2 fromPosition, Fixed radius)
{
    Footballer best;
    int bestCount = 0;
    for (const Footballer& player : Own) {
        if (player->IsGoalkeeper() || Distance(player->Position(), fromPosition) > radius)
            continue;
        const int count = GetOpponentsInBetween(fromPosition, player->Position());
        if (!best || count < bestCount || (count >= 1 && count == bestCount && _random.Value() <= Fixed(0.5))
            || _failByDifficulty <= _random.Value()) {
            best = player;
            bestCount = count;
        }
    }
    return best;
}

Footballers OpponentSearches::GetPlayersInShootingPosition(
    const BasePlayerDataProvider& fromPlayer, FixedVector2 fromPosition)
{
    struct Ranked {
        Fixed Score; // The lower the better.
        Footballer Player;
    };
    std::vector<Ranked> ranking;
    for (const Footballer& player : Own) {
        if (player->IsGoalkeeper())
            continue;
        const FixedVector2 place = PlannedPosition(*player);
        const Fixed distance = Distance(place, AttackedGoal);
        if (distance > ShootBallInput::CalcMaxDistance(*player->Data().Player)
                * Fixed(BallInput::EstBallDistanceFactor))
            continue;
        if (player.Get() != &fromPlayer && GetOpponentsInBetween(fromPosition, place) >= 1
            && _random.Value() > _failByDifficulty)
            continue;
        ranking.push_back(
            {distance + 2 * GetOpponentsInBetween(place, AttackedGoal) - (player->HoldsBall() ? 2 : 0),
                player});
    }
    std::ranges::stable_sort(ranking, {}, &Ranked::Score);
    Footballers players;
    for (const Ranked& ranked : ranking)
        players.push_back(ranked.Player);
    return players;
}

int OpponentSearches::GetPlayerNumber(const BasePlayerDataProvider& player) const
{
    return static_cast<int>(std::ranges::find(Own, &player, &Footballer::Get) - Own.begin());
}

}
