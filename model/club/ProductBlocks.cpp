#include "model/club/ProductBlocks.h"

#include "engine/base/Table.h"

namespace club {

const engine::Table VOGeneratablePlayerStatRange::kTable =
    engine::Describe<VOGeneratablePlayerStatRange>("VOGeneratablePlayerStatRange",
        {
            {"type", &VOGeneratablePlayerStatRange::StatType},
            {"min", &VOGeneratablePlayerStatRange::MinValue},
            {"max", &VOGeneratablePlayerStatRange::MaxValue},
        });

const engine::Table VOPlayerItemTemplate::kTable =
    engine::Describe<VOPlayerItemTemplate>("VOPlayerItemTemplate",
        {
            {"player_type", &VOPlayerItemTemplate::PlayerType},
            {"player_quality", &VOPlayerItemTemplate::PlayerQuality},
            {"min_level", &VOPlayerItemTemplate::MinLevel},
            {"max_level", &VOPlayerItemTemplate::MaxLevel},
            {"stat_limits", &VOPlayerItemTemplate::StatLimits},
        });

const engine::Table VOSpecialPlayerStatValue::kTable =
    engine::Describe<VOSpecialPlayerStatValue>("VOSpecialPlayerStatValue",
        {{"stat", &VOSpecialPlayerStatValue::StatType}, {"value", &VOSpecialPlayerStatValue::Value}});

const engine::Table VOSpecialPlayerAvatarInfo::kTable =
    engine::Describe<VOSpecialPlayerAvatarInfo>("VOSpecialPlayerAvatarInfo",
        {
            {"type", &VOSpecialPlayerAvatarInfo::EquipmentType},
            {"equipment_id", &VOSpecialPlayerAvatarInfo::EquipmentId},
            {"colour", &VOSpecialPlayerAvatarInfo::Colour},
        });

const engine::Table VOSpecialPlayerTemplate::kTable =
    engine::Describe<VOSpecialPlayerTemplate>("VOSpecialPlayerTemplate",
        {
            {"player_name", &VOSpecialPlayerTemplate::PlayerName},
            {"player_quality", &VOSpecialPlayerTemplate::PlayerQuality},
            {"player_type", &VOSpecialPlayerTemplate::PlayerType},
            {"stats", &VOSpecialPlayerTemplate::Stats},
            {"stat_limits", &VOSpecialPlayerTemplate::StatsLimits},
            {"avatar", &VOSpecialPlayerTemplate::Avatar},
            {"current_contract_time", &VOSpecialPlayerTemplate::CurrentContractTime},
            {"max_contract_time", &VOSpecialPlayerTemplate::MaxContractTime},
        });

const engine::Table AvatarPatternProductInfo::kTable =
    engine::Describe<AvatarPatternProductInfo>("AvatarPatternProductInfo",
        {{"equipment_type", &AvatarPatternProductInfo::EquipmentType},
            {"texture", &AvatarPatternProductInfo::Texture}});

const engine::Table ColourInfo::kTable = engine::Describe<ColourInfo>("ColourInfo",
    {
        {"primary_colour", &ColourInfo::PrimaryColour},
        {"secondary_colour", &ColourInfo::SecondaryColour},
        {"colour_category", &ColourInfo::Category},
    });

}
