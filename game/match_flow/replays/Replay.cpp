#include "match_flow/replays/Replay.h"

#include "engine/base/Json.h"
#include "engine/base/Log.h"
#include "match/GameSimulator.h"
#include "match/actions/ActionLists.h"
#include "match/pieces/PlayerDataProvider.h"
#include "model/match_flow/VOGameTemplate.h"
#include "model/match_flow/VOReplay.h"

#include <fmt/format.h>

#include <utility>

namespace match_flow {
namespace {

// Hands out one side's plan for one turn.
class StoredPlan final : public match::IGameKI {
public:
    explicit StoredPlan(match::Actions actions)
        : _actions(std::move(actions))
    {
    }

    match::Actions CreateOpponentActions(match::Game&, const match::GameTeam&) override
    {
        return std::exchange(_actions, {});
    }

private:
    match::Actions _actions;
};

engine::Ref<VOGame> WithoutRelay(const VOGame& record)
{
    const auto copy = engine::MakeRef<VOGame>(record);
    copy->IsOffline = true;
    return copy;
}

engine::Ref<VOGameTemplate> WithoutExperience(const engine::Ref<VOGameTemplate>& gameTemplate)
{
    if (!gameTemplate)
        return {};
    const engine::Ref<VOGameTemplate> copy = engine::DeepClone(gameTemplate);
    copy->XpFactor = 0;
    return copy;
}

}

Replay::Replay(core::ServiceManager& services, const engine::Ref<VOGame>& record,
    const engine::Ref<VOGameTemplate>& gameTemplate, const core::MongoId& userId)
    : Game(services, WithoutRelay(*record), WithoutExperience(gameTemplate), userId)
{
}

const Replay* Replay::Of(const match::Game& game) { return dynamic_cast<const Replay*>(&game); }

void Replay::SetData(const VOReplay& replay)
{
    _turnActions = online::PlansOfTurns(*Record(), replay.Events);
}

// A turn begins in the middle of a step, when the next execution must not start yet.
void Replay::StartTurn()
{
    if (History().size() >= _turnActions.size())
        return;
    Game::StartTurn();
    UnsetTurnFlag(match::TurnFlags::TurnActive);
    _isTurnDue = true;
}

void Replay::Update()
{
    const auto self = shared_from_this(); // The game manager lets go of it at the deciding goal.
    Game::Update();
    if (std::exchange(_isTurnDue, false) && !IsOver())
        PlayTurn();
}

void Replay::PlayTurn()
{
    GetEntitesForTeam(UserTeam()).front()->RemoveInput(); // A keeper may have been given a forced pass.
    Simulator().RestoreTurnStart();
    try {
        SetPlanner(match::Side::User, PlannerFor(UserTeam()));
        SetPlanner(match::Side::Opponent, PlannerFor(OpponentTeam()));
    } catch (const match::IllegalActions& fault) {
        return engine::Log(engine::LogKind::Warning,
            fmt::format("The replay stops before turn {}: {}", CurrentTurn(), fault.what()));
    }
    SetTurnFlag(match::TurnFlags::TurnActive);
    Game::EndOwnTurn();
}

engine::Ref<match::IGameKI> Replay::PlannerFor(const match::GameTeam& team) const
{
    const online::TurnPlans& turn = _turnActions[History().size()];
    return engine::MakeRef<StoredPlan>(
        match::ReadForeignPlan(*this, team, team.IsHomeTeam ? turn.Home : turn.Away));
}

void Replay::EndOwnTurn()
{
    if (IsOver())
        return;
    _wasLeft = true;
    Game::EndGame(std::nullopt);
}

// Giving up only leaves. The turn limit is met when a turn has ended, and the deciding goal before that.
void Replay::EndGame(std::optional<match::Side> conceding)
{
    if (conceding)
        EndOwnTurn();
    else if (!HasFlag(match::TurnFlags::TurnEnded))
        Game::EndGame(std::nullopt);
}

}
