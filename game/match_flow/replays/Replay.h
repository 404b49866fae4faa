#pragma once

#include "match/Game.h"
#include "model/online/TurnPlans.h"

#include <optional>
#include <vector>

namespace match_flow {

struct VOReplay;

// An online match that is played again from its stored events, by the turn loop of the live match. Nobody
// plans, and it earns and costs nothing. After the last turn it stands still; only the deciding goal ends it
// by itself. See docs/online.md.
class Replay final : public match::Game {
public:
    Replay(core::ServiceManager& services, const engine::Ref<VOGame>& record,
        const engine::Ref<VOGameTemplate>& gameTemplate, const core::MongoId& userId);

    static const Replay* Of(const match::Game& game); // Returns null for any other match.

    void SetData(const VOReplay& replay); // Takes the turns from its events, before the start.
    bool WasLeft() const { return _wasLeft; } // It was not the deciding goal that ended it.

    int TurnTime() const override { return 0; }
    void Update() override;
    void EndOwnTurn() override; // Ends the replay with the score so far.

private:
    void StartTurn() override;
    void EndGame(std::optional<match::Side> conceding) override;

    void PlayTurn();
    engine::Ref<match::IGameKI> PlannerFor(const match::GameTeam& team) const; // Throws IllegalActions.

    std::vector<online::TurnPlans> _turnActions;
    bool _isTurnDue = false; // It has begun, and the next step executes it.
    bool _wasLeft = false;
};

}
