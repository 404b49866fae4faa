#pragma once

#include "engine/base/Enum.h"
#include "engine/base/Ref.h"
#include "model/club/ProductBlocks.h"
#include "model/club/VOEmblemInfo.h"
#include "model/core/MongoId.h"
#include "model/economy/Price.h"
#include "model/economy/ShopCategory.h"

#include <optional>
#include <string>
#include <vector>

namespace triggers {
struct VOAction;
}

namespace products {

NAMED_ENUM(ProductCategory, convertible, consumable, construction, avatar, booster_key, special, player,
    balance, skill, contract, trainer, stamina, training, colour, emblem_part, avatar_pattern, emblem_colour,
    avatar_colour, fieldplayer, goalkeeper, bronzeplayer, silverplayer, goldplayer, special_player, turin,
    paris, barcelona, liverpool, start, payment_player)
NAMED_ENUM(ProductRarity, common, rare, epic, legendary)

// What the shop asks and pays for a product, and how many a club may buy in its life.
struct ProductShopInfo {
    economy::Price Price; // of one unit
    int SellPrice = 0; // of one unit, in the default currency
    std::vector<std::string> ValidSellers;
    int MinLevel = 0;
    int UpgradeStage = 0;
    std::vector<economy::ShopCategory> Categories;
    float BuyLimitStart = 0;
    float BuyLimitIncrease = 0; // The limit grows every so many levels,
    float BuyLimitIncreaseAmount = 0; // by so much.
    int BuyLimitMax = 0;

    static const engine::Table kTable;
};

// The block of a product that is an amount of money.
struct VOBalanceItemTemplate {
    economy::Currency Currency{};
    int Amount = 0;

    static const engine::Table kTable;
};

// The block of a part, of which a number make another product.
struct ConvertibleProductExtension {
    std::string Result; // a product's id
    int RequiredAmount = 0;
    int ResultAmount = 0;

    static const engine::Table kTable;
};

// The block of a product that can be milled to dust.
struct CraftableInfo {
    int RequiredDust = 0; // for each missing part
    int DustGain = 0; // for each milled unit

    economy::VOPrice CraftPrice() const { return {economy::Currency::Dust, RequiredDust}; } // of one part

    static const engine::Table kTable;
};

// One kind of thing that a club can get. What more there is to know about it stands in blocks, of which each
// product has only a few.
struct VOProductTemplate {
    core::MongoId Id;
    std::vector<ProductCategory> Categories;
    std::string Skin; // the name of its picture
    int MaxStack = 0; // Nothing keeps to it.
    bool MayDiscard = false;
    bool InFriendGift = false;
    int MinLevel = 0; // for packs and gifts; the shop has a level of its own
    ProductRarity Rarity{};

    std::optional<ProductShopInfo> ShopInfo;
    std::optional<VOBalanceItemTemplate> BalanceInfo;
    std::optional<ConvertibleProductExtension> ConvertibleInfo;
    std::optional<std::vector<engine::Ref<triggers::VOAction>>> ConsumableEffects;
    std::optional<CraftableInfo> CraftingInfo;
    std::vector<core::MongoId> InBooster; // the kinds of pack that can hold it
    std::optional<club::VOPlayerItemTemplate> PlayerInfo;
    std::optional<club::VOSpecialPlayerTemplate> SpecialPlayerInfo; // It counts only without PlayerInfo.
    std::optional<club::AvatarPatternProductInfo> AvatarPart;
    std::optional<club::ColourInfo> Colour;
    std::optional<club::EmblemPartType> EmblemPartType;

    bool Has(ProductCategory category) const;
    bool IsPlayer() const { return PlayerInfo || SpecialPlayerInfo; }
    bool IsLook() const { return AvatarPart || Colour || EmblemPartType; }
    // A special product takes effect when the club gets it and never lies in the warehouse.
    bool IsSpecial() const { return BalanceInfo || IsPlayer() || IsLook(); }
    bool IsConsumable() const { return ConsumableEffects && Has(ProductCategory::consumable); }
    // Returns the quality of the footballers on whom a consumable can be used, if it asks for one.
    std::optional<club::PlayerQuality> ConsumableQuality() const;

    static const engine::Table kTable;
};

struct GetProductsResponse {
    std::vector<engine::Ref<VOProductTemplate>> Templates; // Random draws depend on their order.

    static const engine::Table kTable;
};

}
