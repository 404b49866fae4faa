#include "model/club/SquadChanges.h"

#include "engine/base/Text.h"
#include "model/Change.h"
#include "model/app/StatisticRules.h"
#include "model/club/PlayerGeneration.h"
#include "model/club/PlayerRules.h"
#include "model/club/TeamRules.h"
#include "model/park/EmployeeRules.h"
#include "model/products/WarehouseRules.h"

#include <algorithm>

namespace club {
namespace {

using economy::Currency;
using economy::Paid;
using economy::PaymentFailure;

constexpr int kExtension = 10; // matches
constexpr int kCareerPrices = 4; // The last one holds for all further extensions.

int Whole(const model::Club& club, const std::string& constant)
{
    return engine::ToInt32(club.Templates->Constant(constant));
}

PaymentFailure CheckInSquad(const model::Club& club, const core::MongoId& id)
{
    return core::FindById(club.User->Players, id) ? PaymentFailure::None : PaymentFailure::Invalid;
}

}

const engine::Table PlayerLevelUpCommand::kTable =
    model::DescribeChange<PlayerLevelUpCommand>("playerLevelUp",
        {{"player_id", &PlayerLevelUpCommand::PlayerId}, {"level", &PlayerLevelUpCommand::Level}});

void PlayerLevelUpCommand::Apply(model::Club& club)
{
    const engine::Ref<VOPlayer> player = PlayerOf(club, PlayerId);
    if (Level == player->Level || Level != LevelEarnedBy(*club.Templates, *player))
        throw engine::Error("the footballer's experience does not give him this level");
    for (int level = player->Level + 1; level <= Level; ++level) {
        if (const auto reached = GetPlayerLevelTemplateByLevel(*club.Templates, level))
            player->AvailableStatPoints += reached->StatPointGain;
    }
    app::IncrementStat(
        club, app::StatisticTypes::TYPE_PLAYER_LEVEL_UP, static_cast<float>(Level - player->Level));
    player->Level = Level;
    club.Tell(PlayerLevelUpMessage{&club, player});
}

const engine::Table RaisePlayerStatCommand::kTable =
    model::DescribeChange<RaisePlayerStatCommand>("raisePlayerStat",
        {
            {"player_id", &RaisePlayerStatCommand::PlayerId},
            {"stat", &RaisePlayerStatCommand::Stat},
            {"amount", &RaisePlayerStatCommand::Amount},
        });

void RaisePlayerStatCommand::Apply(model::Club& club)
{
    VOPlayer& player = *PlayerOf(club, PlayerId);
    if (Amount < 1 || Amount > player.AvailableStatPoints)
        throw engine::Error("the footballer has not earned so many points");
    if (Amount > RoomToGrow(player, Stat))
        throw engine::Error("the stat would pass its limit");
    player.AvailableStatPoints -= Amount;
    RaiseStat(club, player, Stat, Amount);
}

const engine::Table SellPlayerCommand::kTable =
    model::DescribeChange<SellPlayerCommand>("sellPlayer", {{"id", &SellPlayerCommand::Id}});

void SellPlayerCommand::Apply(model::Club& club)
{
    const engine::Ref<VOPlayer> player = PlayerOf(club, Id);
    if (!MaySellPlayer(club, *player))
        throw engine::Error("too few footballers would remain");
    const int price = GetSellPrice(*player);
    RemoveUserPlayer(club, Id);
    club.Tell(PlayerSoldMessage{&club, price});
    club.Tell(RefreshPlayersMessage{&club});
    economy::ChangeBalance(club, Currency::Default, price);
}

const engine::Table ExchangeWithTalentCommand::kTable =
    model::DescribeChange<ExchangeWithTalentCommand>("exchangeWithTalent",
        {{"id", &ExchangeWithTalentCommand::Id}, {"new_player_id", &ExchangeWithTalentCommand::NewPlayerId}});

void ExchangeWithTalentCommand::Apply(model::Club& club)
{
    const engine::Ref<VOPlayer> retired = PlayerOf(club, Id);
    NewPlayerId = club.NewId(NewPlayerId);
    if (!IsRetired(*retired))
        throw engine::Error("the footballer has not retired");
    if (core::FindById(club.User->Players, NewPlayerId))
        throw engine::Error("the talent needs an id of his own");
    const std::string product = "product_talent_" + engine::ToLower(engine::NameOf(retired->PlayerType));
    const engine::Ref<VOPlayer> talent = CreatePlayer(club, products::ProductOf(club, product), NewPlayerId);

    const engine::Ref<VOTeamSlot> slot = GetTeamSlot(club, Id);
    RemoveUserPlayer(club, Id);
    AddUserPlayer(club, talent);
    if (slot)
        slot->Id = NewPlayerId;
}

const engine::Table UpdateTeamSlotCommand::kTable = model::DescribeChange<UpdateTeamSlotCommand>(
    "updateTeamSlot",
    {{"slot_id", &UpdateTeamSlotCommand::SlotId}, {"new_player_id", &UpdateTeamSlotCommand::NewPlayerId}});

void UpdateTeamSlotCommand::Apply(model::Club& club)
{
    const VOPlayer& player = *PlayerOf(club, NewPlayerId);
    const bool isGoalkeeper = player.PlayerType == PlayerType::Goalkeeper;
    const engine::Ref<VOTeamSlot> target = GetTeamSlot(club, SlotId);
    if (!target || isGoalkeeper != (target == club.User->Teams.at(0)->Players.front()))
        throw engine::Error("the lineup has no such place for him");
    if (HasTwinInLineup(club, player))
        throw engine::Error("the same star plays already");
    if (const engine::Ref<VOTeamSlot> former = GetTeamSlot(club, NewPlayerId))
        former->Id = target->Id;
    target->Id = NewPlayerId;
    app::IncrementStat(club, app::StatisticTypes::TYPE_TEAM_CHANGED);
}

const engine::Table IncreaseContractTimeRequest::kTable =
    model::DescribeChange<IncreaseContractTimeRequest, Paid>(
        "increaseContractTime", {{"player_id", &IncreaseContractTimeRequest::PlayerId}});

// A contract that lasts to the end of the career would take the money and not grow.
PaymentFailure IncreaseContractTimeRequest::Check(const model::Club& club) const
{
    const engine::Ref<VOPlayer> player = core::FindById(club.User->Players, PlayerId);
    return player && player->CurrentContractTime < player->MaxContractTime ? PaymentFailure::None
                                                                           : PaymentFailure::Invalid;
}

economy::Price IncreaseContractTimeRequest::Price(const model::Club& club) const
{
    const std::string quality = engine::ToLower(engine::NameOf(PlayerOf(club, PlayerId)->PlayerQuality));
    return {Currency::Default, Whole(club, "increase_contract_time_cost_" + quality)};
}

void IncreaseContractTimeRequest::Apply(model::Club& club)
{
    IncreaseCurrentContractTime(club, *PlayerOf(club, PlayerId), kExtension);
    club.Tell(RefreshPlayersMessage{&club});
}

const engine::Table IncreaseMaxContractTimeRequest::kTable =
    model::DescribeChange<IncreaseMaxContractTimeRequest, Paid>(
        "increaseMaxContractTime", {{"player_id", &IncreaseMaxContractTimeRequest::PlayerId}});

PaymentFailure IncreaseMaxContractTimeRequest::Check(const model::Club& club) const
{
    return CheckInSquad(club, PlayerId);
}

economy::Price IncreaseMaxContractTimeRequest::Price(const model::Club& club) const
{
    const int step = std::min(PlayerOf(club, PlayerId)->ContractMaxIncreaseCount + 1, kCareerPrices);
    return {Currency::Premium, Whole(club, "extend_max_contract_time_price_" + std::to_string(step))};
}

void IncreaseMaxContractTimeRequest::Apply(model::Club& club)
{
    VOPlayer& player = *PlayerOf(club, PlayerId);
    const int matches = kExtension + park::GetBonusForType(club, park::EmployeeType::Manager, club.Now);
    player.MaxContractTime += matches;
    player.CurrentContractTime += matches;
    ++player.ContractMaxIncreaseCount;
    club.Tell(RefreshPlayersMessage{&club});
}

const engine::Table RefillStaminaRequest::kTable = model::DescribeChange<RefillStaminaRequest, Paid>(
    "refillStamina", {{"player_id", &RefillStaminaRequest::PlayerId}});

PaymentFailure RefillStaminaRequest::Check(const model::Club& club) const
{
    return CheckInSquad(club, PlayerId);
}

economy::Price RefillStaminaRequest::Price(const model::Club& club) const
{
    return {Currency::Premium, Whole(club, "stamina_refill_base_price")};
}

void RefillStaminaRequest::Apply(model::Club& club)
{
    VOPlayer& player = *PlayerOf(club, PlayerId);
    RefillStamina(club, player, MaxStaminaOf(player));
    club.Tell(RefreshPlayersMessage{&club});
}

const engine::Table GrantTeamXpDebugCommand::kTable = model::DescribeChange<GrantTeamXpDebugCommand>(
    "debugGrantTeamXp", {{"xp", &GrantTeamXpDebugCommand::Xp}});

void GrantTeamXpDebugCommand::Apply(model::Club& club)
{
    if (Xp < 1)
        throw engine::Error("the experience must be at least 1");
    for (const engine::Ref<VOPlayer>& player : GetTeamPlayers(club))
        GrantPlayerXp(club, *player, Xp);
}

const engine::Table IncreasePlayerLimitRequest::kTable =
    model::DescribeChange<IncreasePlayerLimitRequest, Paid>("increasePlayerLimit");

economy::Price IncreasePlayerLimitRequest::Price(const model::Club& club) const
{
    return {Currency::Premium, Whole(club, "player_limit_increase")};
}

void IncreasePlayerLimitRequest::Apply(model::Club& club)
{
    club.User->PlayerLimit += Whole(club, "player_limit_increase");
    club.Tell(RefreshPlayersMessage{&club});
}

}
