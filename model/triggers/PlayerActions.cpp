#include "model/triggers/PlayerActions.h"

#include "engine/base/Table.h"

namespace triggers {

const engine::Table IPlayerEffectAction::kTable =
    engine::Describe<IPlayerEffectAction, VOAction>("IPlayerEffectAction",
        {{"amount", &IPlayerEffectAction::Amount}, {"player_quality", &IPlayerEffectAction::PlayerQuality}});

const engine::Table GrantPlayerXPAction::kTable =
    engine::Describe<GrantPlayerXPAction, IPlayerEffectAction>("GrantPlayerXPAction");

void GrantPlayerXPAction::Execute(model::Club&, ActionRun&) const { NotBuiltYet(); }

std::optional<Refusal> GrantPlayerXPAction::MayExecute(const model::Club&, const club::VOPlayer&) const
{
    NotBuiltYet();
}

const engine::Table GrantStatPointAction::kTable =
    engine::Describe<GrantStatPointAction, IPlayerEffectAction>(
        "GrantStatPointAction", {{"stat", &GrantStatPointAction::Stat}});

void GrantStatPointAction::Execute(model::Club&, ActionRun&) const { NotBuiltYet(); }

std::optional<Refusal> GrantStatPointAction::MayExecute(const model::Club&, const club::VOPlayer&) const
{
    NotBuiltYet();
}

const engine::Table IncreaseContractTimeAction::kTable =
    engine::Describe<IncreaseContractTimeAction, IPlayerEffectAction>("IncreaseContractTimeAction");

void IncreaseContractTimeAction::Execute(model::Club&, ActionRun&) const { NotBuiltYet(); }

std::optional<Refusal> IncreaseContractTimeAction::MayExecute(const model::Club&, const club::VOPlayer&) const
{
    NotBuiltYet();
}

const engine::Table RefillStaminaAction::kTable =
    engine::Describe<RefillStaminaAction, IPlayerEffectAction>("RefillStaminaAction");

void RefillStaminaAction::Execute(model::Club&, ActionRun&) const { NotBuiltYet(); }

std::optional<Refusal> RefillStaminaAction::MayExecute(const model::Club&, const club::VOPlayer&) const
{
    NotBuiltYet();
}

const engine::Table GrantRandomPlayerXpAction::kTable = engine::Describe<GrantRandomPlayerXpAction, VOAction>(
    "GrantRandomPlayerXpAction", {{"amount", &GrantRandomPlayerXpAction::Amount}});

void GrantRandomPlayerXpAction::Execute(model::Club&, ActionRun&) const { NotBuiltYet(); }

const engine::Table RefillAllPlayerStaminaAction::kTable =
    engine::Describe<RefillAllPlayerStaminaAction, VOAction>("RefillAllPlayerStaminaAction",
        {{"amount", &RefillAllPlayerStaminaAction::Amount},
            {"team_players_only", &RefillAllPlayerStaminaAction::TeamPlayersOnly}});

void RefillAllPlayerStaminaAction::Execute(model::Club&, ActionRun&) const { NotBuiltYet(); }

}
