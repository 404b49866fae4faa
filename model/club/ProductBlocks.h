#pragma once

#include "engine/base/Enum.h"
#include "engine/base/Ref.h"
#include "model/club/VOAvatar.h"
#include "model/club/VOColour.h"
#include "model/club/VOPlayer.h"

#include <string>
#include <vector>

// The blocks of product templates that stand for a footballer or for a piece of the club's look.
namespace club {

struct VOGeneratablePlayerStatRange {
    PlayerStat StatType{};
    int MinValue = 0;
    int MaxValue = 0;

    static const engine::Table kTable;
};

// The recipe for a random footballer.
struct VOPlayerItemTemplate {
    club::PlayerType PlayerType{};
    club::PlayerQuality PlayerQuality{};
    int MinLevel = 0;
    int MaxLevel = 0; // The level that is drawn stays below it.
    std::vector<VOGeneratablePlayerStatRange> StatLimits;

    static const engine::Table kTable;
};

struct VOSpecialPlayerStatValue {
    PlayerStat StatType{};
    int Value = 0;

    static const engine::Table kTable;
};

struct VOSpecialPlayerAvatarInfo {
    club::EquipmentType EquipmentType{};
    std::string EquipmentId;
    engine::Ref<VOColour> Colour; // A head has none.

    static const engine::Table kTable;
};

// A star: a footballer who is the same for every club.
struct VOSpecialPlayerTemplate {
    std::string PlayerName;
    club::PlayerQuality PlayerQuality{};
    club::PlayerType PlayerType{};
    std::vector<VOSpecialPlayerStatValue> Stats;
    std::vector<VOSpecialPlayerStatValue> StatsLimits;
    std::vector<VOSpecialPlayerAvatarInfo> Avatar;
    int CurrentContractTime = 0;
    int MaxContractTime = 0;

    static const engine::Table kTable;
};

// A pattern for shirt, trousers or socks.
struct AvatarPatternProductInfo {
    club::EquipmentType EquipmentType{};
    std::string Texture;

    static const engine::Table kTable;
};

NAMED_ENUM(ColourCategory, Avatar, Emblem)

// A pair of colours for the kit or the emblem.
struct ColourInfo {
    engine::Ref<VOColour> PrimaryColour;
    engine::Ref<VOColour> SecondaryColour;
    ColourCategory Category{};

    static const engine::Table kTable;
};

}
