#include "model/triggers/EconomyConditions.h"

#include "engine/base/Table.h"
#include "model/Club.h"
#include "model/economy/BalanceRules.h"
#include "model/economy/OfferChanges.h"
#include "model/economy/ShopChanges.h"
#include "model/economy/VOPaymentPackage.h"
#include "model/economy/VOSpecialOffer.h"
#include "model/products/VOProductTemplate.h"
#include "model/products/WarehouseRules.h"

#include <algorithm>
#include <limits>

namespace triggers {
namespace {

std::vector<engine::Ref<economy::VOSpecialOffer>> ActiveOffers(const model::Club& club)
{
    auto offers = club.User->SpecialOffers;
    std::erase_if(offers, [&](const auto& offer) { return economy::IsOver(club, *offer, club.Now); });
    return offers;
}

}

const engine::Table BalanceChangedCondition::kTable = engine::Describe<BalanceChangedCondition, VOCondition>(
    "BalanceChangedCondition", {{"currency", &BalanceChangedCondition::Currency}});

int BalanceChangedCondition::CalcProgress(const model::Club& club) const
{
    return static_cast<int>(
        std::min<int64_t>(economy::BalanceOf(club, Currency), std::numeric_limits<int>::max()));
}

const engine::Table PlayerHasBalanceCondition::kTable =
    engine::Describe<PlayerHasBalanceCondition, VOCondition>("PlayerHasBalanceCondition",
        {{"currency", &PlayerHasBalanceCondition::Currency},
            {"compare_type", &PlayerHasBalanceCondition::CompareType}});

int PlayerHasBalanceCondition::CalcProgress(const model::Club& club) const
{
    const int64_t balance = economy::BalanceOf(club, Currency);
    const bool holds =
        CompareType == CompareType::GreaterThan ? balance >= EffectiveTarget() : balance <= Target;
    return holds ? EffectiveTarget() : 0;
}

const engine::Table ProductNearCompletionCondition::kTable =
    engine::Describe<ProductNearCompletionCondition, VOCondition>("ProductNearCompletionCondition",
        {{"product_part_threshold", &ProductNearCompletionCondition::MissingPartsThreshold}});

int ProductNearCompletionCondition::CalcProgress(const model::Club& club) const
{
    return std::ranges::any_of(club.Templates->Products->Templates, [&](const auto& product) {
        const int count = product->ConvertibleInfo ? products::GetProductCount(club, product->Id) : 0;
        return count > 0
            && static_cast<float>(product->ConvertibleInfo->RequiredAmount - count) <= MissingPartsThreshold;
    });
}

const engine::Table ShopItemsAvailableCondition::kTable =
    engine::Describe<ShopItemsAvailableCondition, VOCondition>("ShopItemsAvailableCondition",
        {{"built_percent", &ShopItemsAvailableCondition::AlreadyBuiltPercentage}});

int ShopItemsAvailableCondition::CalcProgress(const model::Club& club) const
{
    return std::ranges::any_of(club.Templates->Products->Templates, [&](const auto& item) {
        const int limit =
            item->ShopInfo ? economy::GetCurrentBuyLimit(club, *item, club.User->CurrentLevel) : 0;
        return limit > 0
            && static_cast<float>(economy::GetBuyAmount(club, *item)) / static_cast<float>(limit)
            < AlreadyBuiltPercentage;
    });
}

const engine::Table SpecialOfferActiveCondition::kTable =
    engine::Describe<SpecialOfferActiveCondition, VOCondition>(
        "SpecialOfferActiveCondition", {{"OfferId", &SpecialOfferActiveCondition::OfferId}});

int SpecialOfferActiveCondition::CalcProgress(const model::Club& club) const
{
    const auto offers = ActiveOffers(club);
    if (OfferId == (offers.empty() ? "None" : "Any"))
        return 1;
    return std::ranges::any_of(offers, [&](const auto& offer) { return offer->Id.Value() == OfferId; });
}

const engine::Table SpecialOffersChangedCondition::kTable =
    engine::Describe<SpecialOffersChangedCondition, VOCondition>("SpecialOffersChangedCondition");

int SpecialOffersChangedCondition::CalcProgress(const model::Club& club) const
{
    return static_cast<int>(
        std::ranges::count_if(ActiveOffers(club), [](const auto& offer) { return offer->IsNew; }));
}

const engine::Table PaymentPackageNotActiveCondition::kTable =
    engine::Describe<PaymentPackageNotActiveCondition, VOCondition>(
        "PaymentPackageNotActiveCondition", {{"package_id", &PaymentPackageNotActiveCondition::PackageId}});

int PaymentPackageNotActiveCondition::CalcProgress(const model::Club& club) const
{
    return std::ranges::none_of(club.User->UnlockedPaymentPackages,
        [&](const auto& package) { return package->Id.Value() == PackageId; });
}

}
