#include "model/economy/ShopChanges.h"

#include "engine/base/Text.h"
#include "model/Change.h"
#include "model/app/StatisticRules.h"
#include "model/club/ProductEffects.h"
#include "model/products/WarehouseRules.h"
#include "model/triggers/UnlockRules.h"

#include <algorithm>
#include <cmath>

namespace economy {
namespace {

using products::ProductShopInfo;
using products::VOProductTemplate;

constexpr int kMostAtOnce = 999;

const ProductShopInfo& InfoOf(const VOProductTemplate& item)
{
    if (!item.ShopInfo)
        throw engine::Error("the shop does not deal in " + item.Id.Value());
    return *item.ShopInfo;
}

bool IsBelowItsLevel(const model::Club& club, const VOProductTemplate& item)
{
    const auto entry = products::GetProduct(club, item.Id);
    return club.User->CurrentLevel < InfoOf(item).MinLevel && !(entry && entry->ManuallyUnlocked);
}

}

int GetBuyAmount(const model::Club& club, const VOProductTemplate& item)
{
    if (item.IsLook())
        return club::OwnsLook(club, item) ? 1 : 0;
    const auto entry = products::GetProduct(club, item.Id);
    return entry ? entry->BuyCount : 0;
}

int GetCurrentBuyLimit(const model::Club& club, const VOProductTemplate& item, int level)
{
    const ProductShopInfo& info = InfoOf(item);
    const auto entry = products::GetProduct(club, item.Id);
    const int extension = entry ? entry->ExtendedBuyCount : 0;
    if (level < info.MinLevel)
        return entry && entry->ManuallyUnlocked ? extension + engine::ToInt32(info.BuyLimitStart) : 0;
    const float steps = info.BuyLimitIncrease > 0
        ? std::floor(static_cast<float>(level - info.MinLevel) / info.BuyLimitIncrease)
        : 0;
    const int limit = engine::ToInt32(std::floor(info.BuyLimitStart + steps * info.BuyLimitIncreaseAmount));
    return extension + std::min(limit, info.BuyLimitMax);
}

int GetRemainingBuyAmount(const model::Club& club, const VOProductTemplate& item)
{
    const int limit = GetCurrentBuyLimit(club, item, club.User->CurrentLevel);
    return std::clamp(limit - GetBuyAmount(club, item), 0, kMostAtOnce);
}

ShopItemLockedReason GetLockedState(const model::Club& club, const VOProductTemplate& item)
{
    if (IsBelowItsLevel(club, item))
        return ShopItemLockedReason::MinLevel;
    if (GetMaxPossibleBuyAmount(club, InfoOf(item).Price) == 0)
        return ShopItemLockedReason::InsufficientBalance;
    if (GetRemainingBuyAmount(club, item) < 1)
        return ShopItemLockedReason::BuyLimitReached;
    return ShopItemLockedReason::Unlocked;
}

const engine::Table BuyItemCommand::kTable = model::DescribeChange<BuyItemCommand, Paid>("buyItem",
    {
        {"id", &BuyItemCommand::Id},
        {"amount", &BuyItemCommand::Amount},
        {"shop_type", &BuyItemCommand::ShopType},
        {"user_product_id", &BuyItemCommand::UserProductId},
    });

PaymentFailure BuyItemCommand::Check(const model::Club& club) const
{
    const auto item = products::FindProduct(club, Id);
    if (ShopType != ShopItemType::Product || !item || !item->ShopInfo)
        return PaymentFailure::Invalid;
    if (IsBelowItsLevel(club, *item))
        return PaymentFailure::Level;
    if (Amount > GetRemainingBuyAmount(club, *item)
        || !products::MayAddProduct(club, Id, Amount, UserProductId))
        return PaymentFailure::Invalid;
    return PaymentFailure::None;
}

Price BuyItemCommand::Price(const model::Club& club) const
{
    return InfoOf(products::ProductOf(club, Id)).Price.Times(Amount);
}

void BuyItemCommand::Apply(model::Club& club)
{
    const auto entry = products::AddProduct(club, Id, Amount, UserProductId);
    UserProductId = entry->Id;
    entry->BuyCount += Amount;
    club.Tell(products::ProductsChangedMessage{&club});
}

const engine::Table SellItemCommand::kTable = model::DescribeChange<SellItemCommand>("sellItem",
    {
        {"shop_type", &SellItemCommand::ShopType},
        {"id", &SellItemCommand::Id},
        {"amount", &SellItemCommand::Amount},
        {"user_product_id", &SellItemCommand::UserProductId},
    });

void SellItemCommand::Apply(model::Club& club)
{
    if (ShopType != ShopItemType::Product || !IsFeatureUnlocked(club, triggers::UnlockableFeature::SellItems))
        throw engine::Error("the club cannot sell this");
    const int price = InfoOf(products::ProductOf(club, Id)).SellPrice;
    products::RemoveProduct(club, Id, Amount);
    const auto entry = products::GetProduct(club, Id);
    UserProductId = entry->Id;
    entry->BuyCount = std::max(0, entry->BuyCount - Amount);
    ChangeBalance(club, Currency::Default, int64_t{price} * Amount);
    app::IncrementStat(
        club, Id.Value() + app::StatisticTypes::TYPE_PRODUCTS_SOLD, static_cast<float>(Amount));
}

const engine::Table ExtendBuyLimitCommand::kTable = model::DescribeChange<ExtendBuyLimitCommand, Paid>(
    "extendBuyLimit", {{"product_id", &ExtendBuyLimitCommand::ProductId}});

PaymentFailure ExtendBuyLimitCommand::Check(const model::Club& club) const
{
    const auto item = products::FindProduct(club, ProductId);
    const bool grows = item && item->ShopInfo && item->ShopInfo->BuyLimitIncreaseAmount >= 1;
    return grows && products::GetProduct(club, ProductId) ? PaymentFailure::None : PaymentFailure::Invalid;
}

Price ExtendBuyLimitCommand::Price(const model::Club& club) const
{
    const auto extended = static_cast<float>(products::GetProduct(club, ProductId)->ExtendedBuyCount);
    return {Currency::Premium,
        engine::ToInt64(club.Templates->Constant("extend_buy_limit_base_price"))
            + engine::ToInt64(club.Templates->Constant("extend_buy_limit_increase_factor") * extended)};
}

void ExtendBuyLimitCommand::Apply(model::Club& club)
{
    const float more = InfoOf(products::ProductOf(club, ProductId)).BuyLimitIncreaseAmount;
    products::GetProduct(club, ProductId)->ExtendedBuyCount += engine::ToInt32(more);
}

}
