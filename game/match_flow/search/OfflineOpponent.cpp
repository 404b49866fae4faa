#include "match_flow/search/OfflineOpponent.h"

#include "club/LookManagers.h"
#include "club/TeamManager.h"
#include "core/Localization.h"
#include "engine/base/Settings.h"
#include "engine/base/Text.h"
#include "match/pieces/KitColours.h"
#include "model/app/LevelChanges.h"
#include "model/club/VOLeagueTemplate.h"
#include "model/club/VOPlayerLevelTemplate.h"
#include "model/match_flow/VOGame.h"
#include "net/Changes.h"

#include <algorithm>
#include <array>
#include <cmath>
#include <random>

namespace match_flow {
namespace {

using club::EquipmentType;
using club::PlayerStat;

constexpr int kLineupSize = 6;
constexpr int kStatCount = 5;
constexpr int kHardest = 10;
constexpr int kHighestLevel = 99;
constexpr int kColourTries = 200;
constexpr const char* kLastClub = "last_invented_club";

constexpr std::array<PlayerStat, kStatCount> kKeeperStats{
    PlayerStat::Passing, PlayerStat::Stamina, PlayerStat::Catching, PlayerStat::Diving, PlayerStat::Kickout};
constexpr std::array<PlayerStat, kStatCount> kFieldStats{
    PlayerStat::Pace, PlayerStat::Passing, PlayerStat::Tackling, PlayerStat::Shooting, PlayerStat::Stamina};

template <class List>
std::string AnyOf(const List& names, engine::FixedRandom& random)
{
    return std::string(engine::Trim(names.at(random.Range(0, static_cast<int>(names.size())))));
}

// No club comes twice in a row.
std::string DrawClubName(engine::FixedRandom& random)
{
    const std::string list = core::Loca::Get("ai_name_list");
    std::vector<std::string_view> names = engine::Split(list, ',');
    std::erase(names, engine::Settings::Stored().GetText(kLastClub));
    const std::string name = AnyOf(names, random);
    engine::Settings::Stored().SetText(kLastClub, name);
    return name;
}

// The two sides must be told apart at a glance.
engine::Ref<club::VOAvatar> DrawKit(club::IAvatarManager& avatars, const engine::Ref<club::VOAvatar>& homeKit)
{
    const auto kit = engine::MakeRef<club::VOAvatar>();
    kit->Socks = avatars.GetRandomEquipment(EquipmentType::Socks);
    kit->Trousers = avatars.GetRandomEquipment(EquipmentType::Trousers);
    for (int tries = 0; tries < kColourTries; ++tries) {
        kit->Shirt = avatars.GetRandomEquipment(EquipmentType::Shirt);
        if (!homeKit || !match::ShirtsLookAlike(*kit, *homeKit))
            break;
    }
    return kit;
}

engine::Ref<club::VOAvatar> DrawLook(club::IAvatarManager& avatars, const club::VOAvatar& kit)
{
    const auto look = engine::MakeRef<club::VOAvatar>(kit);
    look->Head = avatars.GetRandomEquipment(EquipmentType::Head);
    look->Hair = avatars.GetRandomEquipment(EquipmentType::Hair);
    look->Shoes = avatars.GetRandomEquipment(EquipmentType::Shoes);
    look->Skin = avatars.GetRandomEquipment(EquipmentType::Skin);
    return look;
}

// The sign must stand out from the base below it.
engine::Ref<club::VOEmblemInfo> DrawEmblem(club::IEmblemManager& emblems)
{
    const auto emblem = engine::MakeRef<club::VOEmblemInfo>();
    emblem->EmblemBase = emblems.GetRandomEmblemPart(club::EmblemPartType::Base);
    const club::VOEmblemPartInfo& base = *emblem->EmblemBase;
    for (int tries = 0; tries < kColourTries; ++tries) {
        emblem->EmblemIcon = emblems.GetRandomEmblemPart(club::EmblemPartType::Icon);
        const engine::Ref<club::VOColour>& colour = emblem->EmblemIcon->PrimaryColour;
        if (!match::ColoursLookAlike(colour, base.PrimaryColour)
            && !match::ColoursLookAlike(colour, base.SecondaryColour))
            break;
    }
    emblem->EmblemOverlay = emblems.GetRandomEmblemPart(club::EmblemPartType::Overlay);
    return emblem;
}

engine::Ref<club::VOGameTeam> InventClub(
    core::ServiceManager& services, int strength, int clubLevel, engine::FixedRandom& random)
{
    const model::Club& club = services.GetService<net::IChanges>()->Club();
    club::IAvatarManager& avatars = *services.GetService<club::IAvatarManager>();
    const auto team = engine::MakeRef<club::VOGameTeam>();
    team->UserId = core::MongoId::CreateNew();
    team->UserName = DrawClubName(random);
    team->Formation = club::TeamFormation::Formation212;
    team->Level = clubLevel;
    if (const auto level = app::GetLevelTemplateByLevel(club, std::min(team->Level, kHighestLevel)))
        team->Xp = (random.Value() * level->NeededXp).Floor();
    team->TeamAvatar = DrawKit(avatars, club.User->Avatar);
    team->Emblem = DrawEmblem(*services.GetService<club::IEmblemManager>());
    team->Players = RollPlayers(strength, random);
    for (const engine::Ref<club::VOPlayer>& player : team->Players) {
        player->Name = AnyOf(club.Templates->PlayerNames->FirstNames, random) + " ";
        player->Name += AnyOf(club.Templates->PlayerNames->LastNames, random);
        player->Avatar = DrawLook(avatars, *team->TeamAvatar);
    }
    return team;
}

engine::Ref<VOGame> RecordOf(const VOGameTemplate& gameTemplate, int seed,
    const engine::Ref<club::VOGameTeam>& own, const engine::Ref<club::VOGameTeam>& opponent)
{
    const auto record = engine::MakeRef<VOGame>();
    record->Id = core::MongoId::CreateNew();
    record->GameTemplateId = gameTemplate.Id;
    record->RandomSeed = seed;
    record->IsOffline = true;
    record->Teams = {own, opponent};
    return record;
}

}

OfflineGame CreateOfflineGame(const VOGameTemplate& gameTemplate)
{
    core::ServiceManager& services = *core::ServiceLocator::Instance();
    const model::Club& club = services.GetService<net::IChanges>()->Club();
    const engine::Ref<club::VOGameTeam> own = services.GetService<club::ITeamManager>()->GetGameTeam();
    const OpponentRating rating = RateOpponent(gameTemplate, *own, club.User->CurrentXp);
    engine::FixedRandom random(std::random_device{}());

    const int seed = random.Range(1, 1'000'000);
    const auto opponent =
        InventClub(services, rating.Strength, std::max(1, rating.Strength / kLineupSize), random);
    return {RecordOf(gameTemplate, seed, own, opponent), rating.Difficulty};
}

engine::Ref<VOGame> CreateTutorialGame(const VOGameTemplate& gameTemplate)
{
    core::ServiceManager& services = *core::ServiceLocator::Instance();
    const engine::Ref<club::VOGameTeam> own = services.GetService<club::ITeamManager>()->GetGameTeam();
    engine::FixedRandom random(std::random_device{}());

    const auto opponent = InventClub(services, 0, own->Level, random);
    opponent->UserName = core::Loca::Get("tutorial_opponent_name");
    for (const engine::Ref<club::VOPlayer>& player : opponent->Players)
        player->Stats[PlayerStat::Stamina] = 1;
    return RecordOf(gameTemplate, 1, own, opponent);
}

OpponentRating RateOpponent(
    const VOGameTemplate& gameTemplate, const club::VOGameTeam& lineup, int64_t userXp)
{
    if (const auto* const league = dynamic_cast<const club::VOLeagueTemplate*>(&gameTemplate))
        return {276 - 16 * league->League, std::min(kHardest, 45 - 3 * league->League)};
    if (gameTemplate.Type == GameType::Offline && userXp <= 0)
        return {};
    int strength = 0;
    for (const engine::Ref<club::VOPlayer>& player : lineup.Players) {
        for (const auto& [stat, value] : player->Stats)
            strength += value;
    }
    const int base = 10 * strength / 301;
    const auto* const duel = dynamic_cast<const VOMatchTemplate*>(&gameTemplate);
    return {strength, duel ? std::min(kHardest, base + duel->AiDifficultyOffset) : base};
}

std::vector<engine::Ref<club::VOPlayer>> RollPlayers(int strength, engine::FixedRandom& random)
{
    const float average = static_cast<float>(strength) / (kLineupSize * kStatCount);
    const int minStat = static_cast<int>(std::max(0.0f, average - 2));
    const int maxStat = static_cast<int>(std::nearbyint(average + 2));
    std::vector<engine::Ref<club::VOPlayer>> players;
    for (int number = 0; number < kLineupSize; ++number) {
        const auto player = players.emplace_back(engine::MakeRef<club::VOPlayer>());
        player->Id = core::MongoId::CreateNew();
        player->PlayerType = number == 0 ? club::PlayerType::Goalkeeper : club::PlayerType::Player;
        const std::vector<int> values =
            RollStats(strength / kLineupSize, kStatCount, minStat, maxStat, random);
        for (size_t i = 0; i < values.size(); ++i)
            player->Stats[(number == 0 ? kKeeperStats : kFieldStats)[i]] = values[i];
    }
    return players;
}

std::vector<int> RollStats(
    int pointsToDistribute, int statsAmount, int minStat, int maxStat, engine::FixedRandom& random)
{
    std::vector<int> stats(statsAmount);
    const auto give = [&](int& stat, int wanted) {
        const int given = std::min(wanted, pointsToDistribute);
        stat += given;
        pointsToDistribute -= given;
    };
    for (int& stat : stats)
        give(stat, random.Range(minStat, maxStat + 1));
    const int share = (pointsToDistribute + statsAmount - 1) / statsAmount;
    for (int& stat : stats)
        give(stat, std::min(maxStat - stat, share));
    return stats;
}

}
