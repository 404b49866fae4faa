#include "match/Referee.h"

#include "match/EmptyStadium.h"
#include "match/Game.h"
#include "match/actions/ActionLists.h"

namespace match {
namespace {

using online::Finding;

// Hands out the plans of both sides until it meets an illegal one.
class CheckedPlans final : public IGameKI {
public:
    explicit CheckedPlans(std::vector<online::TurnPlans> turns)
        : _turns(std::move(turns))
    {
    }

    Actions CreateOpponentActions(Game& game, const GameTeam& side) override
    {
        const online::TurnPlans& turn = _turns.at(game.History().size());
        try {
            return ReadForeignPlan(game, side, side.IsHomeTeam ? turn.Home : turn.Away);
        } catch (const IllegalActions&) {
            if (!Fault)
                Fault = side.IsHomeTeam ? Finding::IllegalHomePlan : Finding::IllegalAwayPlan;
            return {};
        }
    }

    std::optional<Finding> Fault;

private:
    std::vector<online::TurnPlans> _turns;
};

}

online::RefereeAnswer Judge(EmptyStadium& stadium, const online::RefereeCase& played)
{
    const auto record = engine::MakeRef<match_flow::VOGame>(*played.Record);
    record->IsOffline = true; // Nobody has to be waited for.
    const auto game =
        engine::MakeRef<Game>(stadium.Services(), record, played.Template, record->Teams.at(0)->UserId);
    const engine::Subscription leaving([game] { game->CleanUp(); });
    const auto plans = engine::MakeRef<CheckedPlans>(played.Turns);
    game->SetPlanner(Side::User, plans);
    game->SetPlanner(Side::Opponent, plans);

    PlayUntilPlanning(*game);
    while (!game->IsEnded() && game->History().size() < played.Turns.size()) {
        game->EndOwnTurn();
        if (plans->Fault)
            break;
        PlayUntilPlanning(*game);
    }
    return {plans->Fault.value_or(game->IsEnded() ? Finding::Whistle : Finding::Unfinished),
        game->GetTeams()[0]->Goals, game->GetTeams()[1]->Goals};
}

}
