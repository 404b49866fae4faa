#include "model/products/VOProductTemplate.h"

#include "engine/base/Table.h"
#include "model/triggers/PlayerActions.h"

#include <algorithm>

namespace products {

const engine::Table ProductShopInfo::kTable = engine::Describe<ProductShopInfo>("ProductShopInfo",
    {
        {"price", &ProductShopInfo::Price},
        {"sell_price", &ProductShopInfo::SellPrice},
        {"valid_sellers", &ProductShopInfo::ValidSellers},
        {"min_level", &ProductShopInfo::MinLevel},
        {"upgrade_stage", &ProductShopInfo::UpgradeStage},
        {"shop_categories", &ProductShopInfo::Categories},
        {"buy_limit_start", &ProductShopInfo::BuyLimitStart},
        {"buy_limit_increase", &ProductShopInfo::BuyLimitIncrease},
        {"buy_limit_increase_amount", &ProductShopInfo::BuyLimitIncreaseAmount},
        {"buy_limit_max", &ProductShopInfo::BuyLimitMax},
    });

const engine::Table VOBalanceItemTemplate::kTable =
    engine::Describe<VOBalanceItemTemplate>("VOBalanceItemTemplate",
        {{"balance_currency", &VOBalanceItemTemplate::Currency},
            {"balance_amount", &VOBalanceItemTemplate::Amount}});

const engine::Table ConvertibleProductExtension::kTable =
    engine::Describe<ConvertibleProductExtension>("ConvertibleProductExtension",
        {
            {"result", &ConvertibleProductExtension::Result},
            {"required_amount", &ConvertibleProductExtension::RequiredAmount},
            {"result_amount", &ConvertibleProductExtension::ResultAmount},
        });

const engine::Table CraftableInfo::kTable = engine::Describe<CraftableInfo>("CraftableInfo",
    {{"required_dust", &CraftableInfo::RequiredDust}, {"dust_gain", &CraftableInfo::DustGain}});

const engine::Table VOProductTemplate::kTable = engine::Describe<VOProductTemplate>("VOProductTemplate",
    {
        {"_id", &VOProductTemplate::Id},
        {"categories", &VOProductTemplate::Categories},
        {"skin", &VOProductTemplate::Skin},
        {"max_stack", &VOProductTemplate::MaxStack},
        {"may_discard", &VOProductTemplate::MayDiscard},
        {"in_friend_gift", &VOProductTemplate::InFriendGift},
        {"min_level", &VOProductTemplate::MinLevel},
        {"rarity", &VOProductTemplate::Rarity},
        {"shop_info", &VOProductTemplate::ShopInfo},
        {"balance_info", &VOProductTemplate::BalanceInfo},
        {"convertible_info", &VOProductTemplate::ConvertibleInfo},
        {"consumable_effects", &VOProductTemplate::ConsumableEffects},
        {"crafting_info", &VOProductTemplate::CraftingInfo},
        {"in_booster", &VOProductTemplate::InBooster},
        {"player_info", &VOProductTemplate::PlayerInfo},
        {"special_player_info", &VOProductTemplate::SpecialPlayerInfo},
        {"avatar_part_info", &VOProductTemplate::AvatarPart},
        {"colour_info", &VOProductTemplate::Colour},
        {"emblem_part_type", &VOProductTemplate::EmblemPartType},
    });

const engine::Table GetProductsResponse::kTable = engine::Describe<GetProductsResponse>(
    "GetProductsResponse", {{"Templates", &GetProductsResponse::Templates}});

bool VOProductTemplate::Has(ProductCategory category) const
{
    return std::ranges::count(Categories, category) > 0;
}

std::optional<club::PlayerQuality> VOProductTemplate::ConsumableQuality() const
{
    if (!IsConsumable())
        return std::nullopt;
    for (const engine::Ref<triggers::VOAction>& effect : *ConsumableEffects) {
        if (const auto onPlayer = engine::RefCast<triggers::IPlayerEffectAction>(effect))
            return onPlayer->PlayerQuality;
    }
    return std::nullopt;
}

}
