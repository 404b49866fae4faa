#include "model/club/PlayerGeneration.h"

#include "engine/base/Table.h"
#include "model/club/AvatarRules.h"
#include "model/club/PlayerRules.h"
#include "model/products/VOProductTemplate.h"

#include <algorithm>

namespace club {
namespace {

constexpr int kShortestCareer = 100; // matches
constexpr int kCareers = 11;
constexpr int kFirstContract = 10; // matches

template <class T>
const T& DrawFrom(model::Club& club, const std::vector<T>& all)
{
    return all.at(club.Draw(static_cast<int>(all.size())));
}

template <class T>
engine::Ref<T> DrawOfType(model::Club& club, std::vector<engine::Ref<T>> all, EquipmentType type)
{
    std::erase_if(all, [&](const engine::Ref<T>& entry) { return entry->Type != type; });
    return DrawFrom(club, all);
}

engine::Ref<VOAvatarEquipment> DrawPart(model::Club& club, EquipmentType type)
{
    const GetAvatarTemplatesResponse& templates = *club.Templates->Avatars;
    const auto part = engine::MakeRef<VOAvatarEquipment>();
    part->EquipmentId = DrawOfType(club, templates.EquipmentTemplates, type)->Id;
    if (type == EquipmentType::Head)
        return part;
    part->PrimaryColour = DrawOfType(club, templates.ColorTemplates, type)->PrimaryColour;
    part->SecondaryColour = DrawOfType(club, templates.ColorTemplates, type)->SecondaryColour;
    return part;
}

engine::Ref<VOAvatarEquipment> PartOf(const VOSpecialPlayerTemplate& star, EquipmentType type)
{
    const auto found = std::ranges::find(star.Avatar, type, &VOSpecialPlayerAvatarInfo::EquipmentType);
    if (found == star.Avatar.end())
        throw engine::Error(star.PlayerName + " has no " + engine::NameOf(type));
    return engine::MakeRef<VOAvatarEquipment>(VOAvatarEquipment{found->EquipmentId, found->Colour});
}

int Sum(const std::map<PlayerStat, int>& stats)
{
    int sum = 0;
    for (const auto& [stat, value] : stats)
        sum += value;
    return sum;
}

int HighestLevelOf(const VOPlayer& player) { return Sum(player.StatLimits) / 3 * 2; }

engine::Ref<VOPlayer> Begin(const products::VOProductTemplate& product, const core::MongoId& forcedId)
{
    const auto player = engine::MakeRef<VOPlayer>();
    player->Id = forcedId ? forcedId : core::MongoId::CreateNew();
    player->TemplateId = product.Id;
    return player;
}

// He has the experience of his level and is rested.
void Finish(const model::Club& club, VOPlayer& player)
{
    if (const auto level = GetPlayerLevelTemplateByLevel(*club.Templates, player.Level))
        player.Xp = level->NeededXp;
    player.CurrentStamina = MaxStaminaOf(player);
    player.LastStaminaRefill = club.Now;
}

}

engine::Ref<VOPlayer> CreatePlayer(
    model::Club& club, const products::VOProductTemplate& product, const core::MongoId& forcedId)
{
    const VOPlayerItemTemplate& recipe = product.PlayerInfo.value();
    const engine::Ref<VOPlayer> player = Begin(product, forcedId);
    player->PlayerType = recipe.PlayerType;
    player->PlayerQuality = recipe.PlayerQuality;
    player->Name = DrawPlayerName(club);
    player->MaxContractTime = kShortestCareer + club.Draw(kCareers);
    player->CurrentContractTime = kFirstContract;
    player->Avatar = GetZeRandomAvatar(club);

    for (const VOGeneratablePlayerStatRange& range : recipe.StatLimits) {
        player->StatLimits[range.StatType] = std::max(range.MinValue, club.Draw(range.MaxValue));
        player->Stats[range.StatType] = range.StatType == PlayerStat::Stamina ? 1 : 0;
    }
    player->MaxLevel = HighestLevelOf(*player);
    player->Level = std::max(recipe.MinLevel, club.Draw(recipe.MaxLevel));

    const auto hasRoom = [&](const VOGeneratablePlayerStatRange& range) {
        return player->Stats[range.StatType] < player->StatLimits[range.StatType];
    };
    for (int points = player->Level - 1; points > 0 && std::ranges::any_of(recipe.StatLimits, hasRoom);) {
        const VOGeneratablePlayerStatRange& range = DrawFrom(club, recipe.StatLimits);
        if (hasRoom(range)) {
            ++player->Stats[range.StatType];
            --points;
        }
    }
    Finish(club, *player);
    return player;
}

engine::Ref<VOPlayer> CreateSpecialPlayer(
    const model::Club& club, const products::VOProductTemplate& product, const core::MongoId& forcedId)
{
    const VOSpecialPlayerTemplate& star = product.SpecialPlayerInfo.value();
    const engine::Ref<VOPlayer> player = Begin(product, forcedId);
    player->PlayerType = star.PlayerType;
    player->PlayerQuality = star.PlayerQuality;
    player->Name = star.PlayerName;
    player->MaxContractTime = star.MaxContractTime;
    player->CurrentContractTime = star.CurrentContractTime;
    player->Unique = true;
    player->Avatar = engine::MakeRef<VOAvatar>(VOAvatar{
        .Hair = PartOf(star, EquipmentType::Hair),
        .Head = PartOf(star, EquipmentType::Head),
        .Skin = PartOf(star, EquipmentType::Skin),
        .Shoes = PartOf(star, EquipmentType::Shoes),
    });

    for (const VOSpecialPlayerStatValue& stat : star.Stats) {
        const auto limit =
            std::ranges::find(star.StatsLimits, stat.StatType, &VOSpecialPlayerStatValue::StatType);
        if (limit == star.StatsLimits.end())
            throw engine::Error(star.PlayerName + " has no limit of " + engine::NameOf(stat.StatType));
        player->StatLimits[stat.StatType] = limit->Value;
        player->Stats[stat.StatType] = stat.Value;
    }
    player->Level = Sum(player->Stats);
    player->MaxLevel = std::max(player->Level, HighestLevelOf(*player));
    Finish(club, *player);
    return player;
}

std::string DrawPlayerName(model::Club& club)
{
    const VOPlayerNames& names = *club.Templates->PlayerNames;
    const std::string firstName = DrawFrom(club, names.FirstNames);
    return firstName + " " + DrawFrom(club, names.LastNames);
}

engine::Ref<VOAvatar> GetZeRandomAvatar(model::Club& club)
{
    const auto avatar = engine::MakeRef<VOAvatar>();
    avatar->Skin = DrawPart(club, EquipmentType::Skin);
    avatar->Hair = DrawPart(club, EquipmentType::Hair);
    avatar->Shoes = DrawPart(club, EquipmentType::Shoes);
    avatar->Head = DrawPart(club, EquipmentType::Head);
    return avatar;
}

}
