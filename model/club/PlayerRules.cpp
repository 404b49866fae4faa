#include "model/club/PlayerRules.h"

#include "engine/base/Text.h"
#include "model/club/ClubMessages.h"
#include "model/club/TeamRules.h"
#include "model/park/EmployeeRules.h"

#include <algorithm>
#include <cmath>

namespace club {
namespace {

constexpr int kFieldPlayers = 5; // of a lineup
constexpr int kSellPriceStep = 50;

float RegenTimeWith(const model::Club& club, int physioBonus)
{
    const float minutes = club.Templates->Constant("minutes_for_stamina_regeneration");
    if (physioBonus < 1)
        return std::max(minutes, 1.0F);
    return std::max(minutes + minutes * (static_cast<float>(physioBonus) / -100), 1.0F);
}

// The part of a period that has already run still counts afterwards. A rested footballer saves nothing up.
void Regenerate(Stamina& stamina, int most, const core::EpochTime& until, float minutesAPoint)
{
    const int64_t seconds = until.ToLong() - stamina.LastRefill.ToLong();
    const auto minutes = static_cast<float>(seconds / 60);
    const int points = engine::ToInt32(std::floor(minutes / minutesAPoint));
    if (points < 1)
        return;
    stamina.Current = std::min(stamina.Current + std::min(points, most), most);
    const int64_t run = engine::ToInt64(std::fmod(minutes, minutesAPoint) * 60) + seconds % 60;
    stamina.LastRefill = core::EpochTime(until.ToLong() - run);
}

bool IsRested(const engine::Ref<VOPlayer>& player) { return player->CurrentStamina >= MaxStaminaOf(*player); }

}

engine::Ref<VOPlayer> PlayerOf(const model::Club& club, const core::MongoId& id)
{
    const engine::Ref<VOPlayer> player = core::FindById(club.User->Players, id);
    if (!player)
        throw engine::Error("the squad has no footballer " + id.Value());
    return player;
}

void AddUserPlayer(model::Club& club, const engine::Ref<VOPlayer>& player)
{
    if (!player->Id || core::FindById(club.User->Players, player->Id))
        throw engine::Error("a new footballer needs an id of his own");
    club.User->Players.push_back(player);
    club.Tell(PlayerAddedMessage{&club, player->Id});
    club.Tell(RefreshPlayersMessage{&club});
}

void RemoveUserPlayer(model::Club& club, const core::MongoId& id)
{
    const engine::Ref<VOPlayer> player = PlayerOf(club, id);
    if (const engine::Ref<VOTeamSlot> slot = GetTeamSlot(club, id))
        slot->Id = {};
    std::erase(club.User->Players, player);
}

bool PlayerLimitReached(const model::Club& club)
{
    return static_cast<int>(club.User->Players.size()) > club.User->PlayerLimit;
}

bool MaySellPlayer(const model::Club& club, const VOPlayer& player)
{
    const auto ofHisType = std::ranges::count(
        club.User->Players, player.PlayerType, [](const auto& other) { return other->PlayerType; });
    return ofHisType > (player.PlayerType == PlayerType::Goalkeeper ? 1 : kFieldPlayers);
}

int GetSellPrice(const VOPlayer& player)
{
    int sum = 0;
    int limits = 0;
    for (const auto& [stat, value] : player.Stats) {
        sum += value;
        if (const auto limit = player.StatLimits.find(stat); limit != player.StatLimits.end())
            limits += limit->second;
    }
    const auto talent = static_cast<float>((limits - sum) / 10 + 1);
    const auto strength = static_cast<float>(int64_t{sum} * sum * sum) + 100;
    const auto career = static_cast<float>(std::max((player.MaxContractTime - player.MatchesPlayed) / 10, 1));
    const float steps = std::max(talent * strength * career / 1000, 0.0F);
    return engine::ToInt32(engine::RoundHalfToEven(steps) * kSellPriceStep);
}

int RoomToGrow(const VOPlayer& player, PlayerStat stat)
{
    if (!player.Stats.contains(stat) || !player.StatLimits.contains(stat))
        return 0;
    return player.StatLimits.at(stat) - player.Stats.at(stat);
}

void RaiseStat(model::Club& club, VOPlayer& player, PlayerStat stat, int amount)
{
    if (stat == PlayerStat::Stamina)
        UpdateAllPlayerStamina(club);
    player.Stats[stat] += amount;
}

int MaxStaminaOf(const VOPlayer& player)
{
    const auto found = player.Stats.find(PlayerStat::Stamina);
    return found == player.Stats.end() ? 0 : found->second;
}

float GetStaminaRegenTime(const model::Club& club, const core::EpochTime& time)
{
    return RegenTimeWith(club, park::GetBonusForType(club, park::EmployeeType::Physio, time));
}

Stamina StaminaAt(const model::Club& club, const VOPlayer& player, const core::EpochTime& time)
{
    Stamina stamina{player.CurrentStamina, player.LastStaminaRefill ? player.LastStaminaRefill : time};
    const int most = MaxStaminaOf(player);
    // What a physio did before his time was over remains.
    const auto physio = park::GetEmployee(club, park::EmployeeType::Physio, stamina.LastRefill);
    if (physio && physio->ExpirationTime.ToLong() <= time.ToLong())
        Regenerate(stamina, most, physio->ExpirationTime, GetStaminaRegenTime(club, stamina.LastRefill));
    Regenerate(stamina, most, time, GetStaminaRegenTime(club, time));
    return stamina;
}

void UpdateAllPlayerStamina(model::Club& club)
{
    for (const engine::Ref<VOPlayer>& player : club.User->Players) {
        const Stamina stamina = StaminaAt(club, *player, club.Now);
        player->CurrentStamina = stamina.Current;
        player->LastStaminaRefill = stamina.LastRefill;
    }
}

void RefillStamina(model::Club& club, VOPlayer& player, int amount)
{
    UpdateAllPlayerStamina(club);
    const Players lineup = GetTeamPlayers(club);
    const bool wasRested = std::ranges::all_of(lineup, IsRested);
    player.CurrentStamina = std::min(player.CurrentStamina + amount, MaxStaminaOf(player));
    if (!wasRested && std::ranges::all_of(lineup, IsRested))
        club.Tell(TeamStaminaFullMessage{&club});
}

void IncreaseMatchesPlayed(model::Club& club, VOPlayer& player)
{
    UpdateAllPlayerStamina(club);
    ++player.MatchesPlayed;
    if (player.CurrentStamina < 1)
        return;
    --player.CurrentStamina;
    club.Tell(StaminaDecreasedMessage{&club, player.Id});
}

void IncreaseCurrentContractTime(model::Club& club, VOPlayer& player, int matches)
{
    const int bonus = park::GetBonusForType(club, park::EmployeeType::Manager, club.Now);
    player.CurrentContractTime =
        std::min(player.CurrentContractTime + matches + bonus, player.MaxContractTime);
}

engine::Ref<VOPlayerLevelTemplate> GetPlayerLevelTemplateByXp(const model::Templates& templates, int64_t xp)
{
    engine::Ref<VOPlayerLevelTemplate> highest;
    for (const auto& level : templates.PlayerLevels) {
        if (level->NeededXp <= xp && (!highest || level->Level > highest->Level))
            highest = level;
    }
    return highest;
}

engine::Ref<VOPlayerLevelTemplate> GetPlayerLevelTemplateByLevel(const model::Templates& templates, int level)
{
    const auto found =
        std::ranges::find(templates.PlayerLevels, level, [](const auto& entry) { return entry->Level; });
    return found == templates.PlayerLevels.end() ? nullptr : *found;
}

int LevelEarnedBy(const model::Templates& templates, const VOPlayer& player)
{
    engine::Ref<VOPlayerLevelTemplate> target = GetPlayerLevelTemplateByXp(templates, player.Xp);
    if (target && target->Level > player.MaxLevel)
        target = GetPlayerLevelTemplateByLevel(templates, player.MaxLevel);
    return target && GetPlayerLevelTemplateByLevel(templates, player.Level) ? target->Level : player.Level;
}

bool HasHighestLevel(const model::Templates& templates, const VOPlayer& player)
{
    return player.Level >= player.MaxLevel || !GetPlayerLevelTemplateByLevel(templates, player.Level + 1);
}

void GrantPlayerXp(model::Club& club, VOPlayer& player, int xp)
{
    player.Xp = engine::ToInt32(static_cast<double>(player.Xp) + xp);
    club.Tell(PlayerXpGainedMessage{&club, player.Id});
}

}
