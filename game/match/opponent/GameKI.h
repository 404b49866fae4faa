#pragma once

#include "engine/physics/FixedRandom.h"
#include "match/IGameKI.h"
#include "match/actions/PlayerMoveInput.h"

#include <cstdint>
#include <optional>

namespace match {

// The computer opponent. It can play either side, and reads the other side's plan as far as that is made. The
// same seed gives the same plans in the same match.
class GameKI final : public IGameKI {
public:
    // The difficulty runs from 0 to 9. Beyond that only the chance of careless choices goes on changing.
    GameKI(int difficulty, uint32_t seed);
    explicit GameKI(int difficulty); // It plays differently each time.

    // The computer dribbles as far as others run. With Carrying::Ball it keeps to the limit of a person.
    Carrying Dribbles = Carrying::Nothing;

    // A disabled opponent plans nothing. Only a development run can disable it.
    bool Disabled() const { return _disabled; }
    void SetDisabled(bool disabled);

    Actions CreateOpponentActions(Game& game, const GameTeam& side) override;

private:
    class TurnPlan;

    int _difficulty;
    Fixed _failByDifficulty;
    std::optional<FixedVector2> _holdersPlace; // Where the ball's holder stood when he planned last.
    engine::FixedRandom _random; // Its own: these draws are not the match's.
    bool _disabled = false;
};

}
