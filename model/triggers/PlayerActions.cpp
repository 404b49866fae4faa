#include "model/triggers/PlayerActions.h"

#include "engine/base/Table.h"
#include "engine/base/Text.h"
#include "model/club/PlayerRules.h"
#include "model/club/TeamRules.h"

#include <algorithm>
#include <random>

namespace triggers {
namespace {

std::optional<Refusal> CheckQuality(const IPlayerEffectAction& action, const club::VOPlayer& player)
{
    if (player.PlayerQuality == action.PlayerQuality)
        return std::nullopt;
    return Refusal{"popup_cant_use_item_reason_wrong_quality",
        {{"quality", "player_quality_" + engine::ToLower(engine::NameOf(action.PlayerQuality))}}};
}

// Reports the action, and returns whether there is a footballer on whom it works.
bool Begin(const IPlayerEffectAction& action, ActionRun& run)
{
    if (!run.Player)
        return false;
    run.Params.Add("amount", action.Amount);
    run.Params.Add("player_id", run.Player->Id);
    return run.Player->PlayerQuality == action.PlayerQuality;
}

}

const engine::Table IPlayerEffectAction::kTable =
    engine::Describe<IPlayerEffectAction, VOAction>("IPlayerEffectAction",
        {{"amount", &IPlayerEffectAction::Amount}, {"player_quality", &IPlayerEffectAction::PlayerQuality}});

const engine::Table GrantPlayerXPAction::kTable =
    engine::Describe<GrantPlayerXPAction, IPlayerEffectAction>("GrantPlayerXPAction");

void GrantPlayerXPAction::Execute(model::Club& club, ActionRun& run) const
{
    if (Begin(*this, run))
        club::GrantPlayerXp(club, *run.Player, Amount);
}

std::optional<Refusal> GrantPlayerXPAction::MayExecute(
    const model::Club& club, const club::VOPlayer& player) const
{
    if (std::optional<Refusal> refusal = CheckQuality(*this, player))
        return refusal;
    if (club::HasHighestLevel(*club.Templates, player))
        return Refusal{"popup_cant_use_item_highest_level"};
    return std::nullopt;
}

const engine::Table GrantStatPointAction::kTable =
    engine::Describe<GrantStatPointAction, IPlayerEffectAction>(
        "GrantStatPointAction", {{"stat", &GrantStatPointAction::Stat}});

void GrantStatPointAction::Execute(model::Club& club, ActionRun& run) const
{
    if (Begin(*this, run))
        club::RaiseStat(club, *run.Player, Stat, Amount);
}

std::optional<Refusal> GrantStatPointAction::MayExecute(
    const model::Club&, const club::VOPlayer& player) const
{
    if (std::optional<Refusal> refusal = CheckQuality(*this, player))
        return refusal;
    if (!player.Stats.contains(Stat))
        return Refusal{"popup_cant_use_item_reason_stat_doesnt_exist"};
    if (Amount > club::RoomToGrow(player, Stat))
        return Refusal{"popup_cant_use_item_reason_stat_limit_exceeded"};
    return std::nullopt;
}

const engine::Table IncreaseContractTimeAction::kTable =
    engine::Describe<IncreaseContractTimeAction, IPlayerEffectAction>("IncreaseContractTimeAction");

void IncreaseContractTimeAction::Execute(model::Club& club, ActionRun& run) const
{
    if (Begin(*this, run))
        club::IncreaseCurrentContractTime(club, *run.Player, Amount);
}

std::optional<Refusal> IncreaseContractTimeAction::MayExecute(
    const model::Club&, const club::VOPlayer& player) const
{
    if (std::optional<Refusal> refusal = CheckQuality(*this, player))
        return refusal;
    if (player.CurrentContractTime >= player.MaxContractTime)
        return Refusal{"popup_cant_use_item_longest_contract"};
    return std::nullopt;
}

const engine::Table RefillStaminaAction::kTable =
    engine::Describe<RefillStaminaAction, IPlayerEffectAction>("RefillStaminaAction");

void RefillStaminaAction::Execute(model::Club& club, ActionRun& run) const
{
    if (Begin(*this, run))
        club::RefillStamina(club, *run.Player, Amount);
}

std::optional<Refusal> RefillStaminaAction::MayExecute(
    const model::Club& club, const club::VOPlayer& player) const
{
    if (std::optional<Refusal> refusal = CheckQuality(*this, player))
        return refusal;
    if (club::StaminaAt(club, player, club.Now).Current >= club::MaxStaminaOf(player))
        return Refusal{"popup_cant_use_item_stamina_already_full"};
    return std::nullopt;
}

const engine::Table GrantRandomPlayerXpAction::kTable = engine::Describe<GrantRandomPlayerXpAction, VOAction>(
    "GrantRandomPlayerXpAction", {{"amount", &GrantRandomPlayerXpAction::Amount}});

// The game picks the footballer and names him; the server only sees to it that he is in the lineup.
void GrantRandomPlayerXpAction::Execute(model::Club& club, ActionRun& run) const
{
    const club::Players lineup = club::GetTeamPlayers(club);
    if (lineup.empty())
        return;
    const auto named = run.Params.Get<core::MongoId>("player_id");
    const engine::Ref<club::VOPlayer> player =
        named ? core::FindById(lineup, named) : lineup[std::random_device()() % lineup.size()];
    club::GrantPlayerXp(club, *player, Amount);
    run.Params.Add("amount", Amount);
    run.Params.Add("player_id", player->Id);
}

const engine::Table RefillAllPlayerStaminaAction::kTable =
    engine::Describe<RefillAllPlayerStaminaAction, VOAction>("RefillAllPlayerStaminaAction",
        {
            {"amount", &RefillAllPlayerStaminaAction::Amount},
            {"team_players_only", &RefillAllPlayerStaminaAction::TeamPlayersOnly},
        });

void RefillAllPlayerStaminaAction::Execute(model::Club& club, ActionRun& run) const
{
    const club::Players players = TeamPlayersOnly ? club::GetTeamPlayers(club) : club.User->Players;
    for (const engine::Ref<club::VOPlayer>& player : players)
        club::RefillStamina(club, *player, Amount);
    run.Params.Add("amount", Amount);
    run.Params.Add("team_players_only", TeamPlayersOnly);
}

}
