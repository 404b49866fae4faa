#include "model/club/TeamRules.h"

#include "model/club/PlayerRules.h"
#include "model/products/WarehouseRules.h"
#include "model/triggers/PlayerActions.h"

#include <algorithm>
#include <functional>
#include <map>

namespace club {
namespace {

const std::vector<engine::Ref<VOTeamSlot>>& SlotsOf(const model::Club& club)
{
    return club.User->Teams.at(0)->Players;
}

template <class Value>
engine::Ref<VOTeamSlot> FindSlot(const model::Club& club, Value VOTeamSlot::*field, const Value& value)
{
    for (const engine::Ref<VOTeamSlot>& slot : SlotsOf(club)) {
        if ((*slot).*field == value)
            return slot;
    }
    return {};
}

template <class Action>
engine::Ref<Action> FirstEffect(const products::VOProductTemplate& consumable)
{
    for (const engine::Ref<triggers::VOAction>& effect : *consumable.ConsumableEffects) {
        if (const engine::Ref<Action> found = engine::RefCast<Action>(effect))
            return found;
    }
    return {};
}

// Of the items with an effect of the kind Action, each footballer gets the one of his quality whose amount is
// best.
template <class Action>
std::vector<ItemForPlayer> Choose(const model::Club& club, const Players& players,
    products::ProductCategory category, const std::function<bool(int, int)>& isBetter)
{
    std::vector<ItemForPlayer> items;
    std::map<core::MongoId, int> taken;
    for (const engine::Ref<VOPlayer>& player : players) {
        engine::Ref<products::VOUserProduct> best;
        int bestAmount = 0;
        for (const engine::Ref<products::VOUserProduct>& item : club.User->Warehouse) {
            const auto product = products::FindProduct(club, item->ProductId);
            if (item->Count < 1 || !product || !product->Has(category)
                || product->ConsumableQuality() != player->PlayerQuality)
                continue;
            const engine::Ref<Action> effect = FirstEffect<Action>(*product);
            if (effect && (!best || isBetter(effect->Amount, bestAmount))) {
                best = item;
                bestAmount = effect->Amount;
            }
        }
        if (!best || ++taken[best->Id] > best->Count)
            return {};
        items.push_back({best->ProductId, player->Id});
    }
    return items;
}

}

Players GetTeamPlayers(const model::Club& club)
{
    Players players;
    for (const engine::Ref<VOTeamSlot>& slot : SlotsOf(club)) {
        if (slot->Id)
            players.push_back(PlayerOf(club, slot->Id));
    }
    return players;
}

engine::Ref<VOTeamSlot> GetTeamSlot(const model::Club& club, const core::MongoId& player)
{
    return player ? FindSlot(club, &VOTeamSlot::Id, player) : nullptr;
}

engine::Ref<VOTeamSlot> GetTeamSlot(const model::Club& club, int position)
{
    return FindSlot(club, &VOTeamSlot::Position, position);
}

bool IsLineupComplete(const model::Club& club) { return !FindSlot(club, &VOTeamSlot::Id, core::MongoId()); }

bool HasTwinInLineup(const model::Club& club, const VOPlayer& player)
{
    return player.Unique
        && std::ranges::any_of(GetTeamPlayers(club), [&](const engine::Ref<VOPlayer>& other) {
               return other->Unique && other->TemplateId == player.TemplateId && other->Id != player.Id;
           });
}

Obstacle ObstacleOf(const model::Club& club, const VOPlayer& player)
{
    if (IsRetired(player))
        return Obstacle::Retired;
    if (!HasContract(player))
        return Obstacle::Contract;
    return StaminaAt(club, player, club.Now).Current < 1 ? Obstacle::Stamina : Obstacle::None;
}

int CalcTeamElo(const Players& players)
{
    int sum = 0;
    for (const engine::Ref<VOPlayer>& player : players) {
        for (const auto& [stat, value] : player->Stats)
            sum += stat == PlayerStat::Stamina ? 0 : value;
    }
    return sum;
}

engine::Ref<VOGameTeam> GameTeamOf(const model::Club& club)
{
    const app::GetUserResponse& user = *club.User;
    return engine::MakeRef<VOGameTeam>(VOGameTeam{
        .UserId = user.Id,
        .UserName = user.Username,
        .Level = user.CurrentLevel,
        .Xp = user.CurrentXp,
        .Formation = user.Teams.at(0)->Formation,
        .TeamAvatar = user.Avatar,
        .Emblem = user.Emblem,
        .Players = GetTeamPlayers(club),
    });
}

std::vector<ItemForPlayer> ChooseDrinks(const model::Club& club, Players players)
{
    std::ranges::stable_sort(players, {}, [](const auto& player) { return MaxStaminaOf(*player); });
    return Choose<triggers::RefillStaminaAction>(
        club, players, products::ProductCategory::stamina, std::less());
}

std::vector<ItemForPlayer> ChooseContracts(const model::Club& club, Players players)
{
    std::ranges::stable_sort(players, std::greater(),
        [](const auto& player) { return player->MaxContractTime - player->MatchesPlayed; });
    return Choose<triggers::IncreaseContractTimeAction>(
        club, players, products::ProductCategory::contract, std::greater());
}

}
