#pragma once

#include "engine/physics/FixedRandom.h"
#include "match/Game.h"

namespace match {

// What the computer wants to know of the pitch while it plans one turn of one side. It lives for that plan,
// and changes nothing but the computer's own random numbers.
class OpponentSearches {
public:
    using Footballer = engine::Handle<BasePlayerDataProvider>;

    // The actions are those that the side has planned so far. `fail` is the chance of a careless choice.
    OpponentSearches(
        Game& game, const GameTeam& side, const Actions& actions, engine::FixedRandom& random, Fixed fail);

    // Returns the nearest field player among the candidates, the earlier one of two, or null.
    static Footballer ClosestPlayerToPosition(
        FixedVector2 position, const Footballers& candidates, const Footballers& excludePlayers = {});

    // Returns where a footballer of either side will stand after the run that is planned for him.
    FixedVector2 PlannedPosition(const BasePlayerDataProvider& player) const;
    // Returns how many field players of the other side could stop a ball on its way between the two points.
    int GetOpponentsInBetween(FixedVector2 position, FixedVector2 goalPosition) const;
    // Returns a field player within the radius whom the keeper can reach well, or null.
    Footballer GetLeastCoveredPlayer(FixedVector2 fromPosition, Fixed radius);
    // Returns the field players from whose planned place a shot is worth trying, the best one first.
    Footballers GetPlayersInShootingPosition(
        const BasePlayerDataProvider& fromPlayer, FixedVector2 fromPosition);
    // Returns his place in the lineup; the keeper's is 0.
    int GetPlayerNumber(const BasePlayerDataProvider& player) const;

    const Footballers& Own;
    const Footballers& Others;
    const FixedVector2 OwnGoal, AttackedGoal;

private:
    const Actions& _actions;
    engine::FixedRandom& _random;
    Fixed _failByDifficulty;
};

}
