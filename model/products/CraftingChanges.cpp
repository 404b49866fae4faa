#include "model/products/CraftingChanges.h"

#include "model/Change.h"
#include "model/app/StatisticRules.h"
#include "model/products/WarehouseRules.h"

#include <cmath>

namespace products {
namespace {

constexpr int64_t kCoinsForAGem = 250; // Every price that is not in gems counts as coins.

PayWith MeansOf(const CompleteConvertibleRequest& request)
{
    return request.UsePremium ? PayWith::Premium : PayWith::Dust;
}

}

engine::Ref<VOProductTemplate> FindResultOf(const model::Club& club, const VOProductTemplate& part)
{
    const auto& info = part.ConvertibleInfo;
    return info && info->RequiredAmount > 0 && info->ResultAmount > 0 ? FindProduct(club, info->Result)
                                                                      : nullptr;
}

std::optional<economy::VOPrice> CalcPrice(
    const model::Club& club, const VOProductTemplate& part, PayWith means)
{
    if (!FindResultOf(club, part))
        return {};
    const int required = part.ConvertibleInfo->RequiredAmount;
    const int64_t missing = required - GetProductCount(club, part.Id);
    economy::VOPrice unit;
    if (means == PayWith::Dust && part.CraftingInfo) {
        unit = part.CraftingInfo->CraftPrice();
    } else if (means == PayWith::Premium && part.ShopInfo && part.ShopInfo->Price.Parts.size() == 1) {
        const economy::VOPrice price = part.ShopInfo->Price.First();
        const int64_t gems =
            price.Currency == economy::Currency::Premium ? price.Amount : price.Amount / kCoinsForAGem;
        const float factor = std::trunc(club.Templates->Constant("complete_product_premium_factor"));
        const float share = static_cast<float>(gems) / static_cast<float>(required);
        unit = {economy::Currency::Premium, static_cast<int64_t>(std::ceil(share * factor))};
    }
    if (missing < 1 || unit.Amount < 1)
        return {};
    return unit.Times(missing);
}

const engine::Table ConvertProductCommand::kTable =
    model::DescribeChange<ConvertProductCommand>("convertProduct",
        {
            {"product_id", &ConvertProductCommand::ProductId},
            {"factor", &ConvertProductCommand::Factor},
            {"result_user_product_id", &ConvertProductCommand::ResultUserProductId},
        });

void ConvertProductCommand::Apply(model::Club& club)
{
    const VOProductTemplate& part = ProductOf(club, ProductId);
    const engine::Ref<VOProductTemplate> result = FindResultOf(club, part);
    if (!result)
        throw engine::Error(ProductId.Value() + " makes nothing");
    if (Factor < 1 || Factor > GetProductCount(club, ProductId) / part.ConvertibleInfo->RequiredAmount)
        throw engine::Error("the club has too few of " + ProductId.Value());
    const int made = Factor * part.ConvertibleInfo->ResultAmount;
    if (!MayAddProduct(club, result->Id, made, ResultUserProductId))
        throw engine::Error("the id of the result is missing or in use");
    RemoveProduct(club, ProductId, Factor * part.ConvertibleInfo->RequiredAmount);
    ResultUserProductId = AddProduct(club, result->Id, made, ResultUserProductId)->Id;
    app::IncrementStat(
        club, app::StatisticTypes::getProductConvertedField(result->Id.Value()), static_cast<float>(made));
    club.Tell(ProductConvertedMessage{&club});
}

const engine::Table CompleteConvertibleRequest::kTable =
    model::DescribeChange<CompleteConvertibleRequest, economy::Paid>("completeParts",
        {
            {"product_id", &CompleteConvertibleRequest::ProductId},
            {"result_user_product_id", &CompleteConvertibleRequest::ResultUserProductId},
            {"use_premium", &CompleteConvertibleRequest::UsePremium},
        });

economy::PaymentFailure CompleteConvertibleRequest::Check(const model::Club& club) const
{
    const engine::Ref<VOProductTemplate> part = FindProduct(club, ProductId);
    if (!part || !CalcPrice(club, *part, MeansOf(*this))
        || !MayAddProduct(club, part->ConvertibleInfo->Result, 1, ResultUserProductId))
        return economy::PaymentFailure::Invalid;
    return CheckAmount(GetProductCount(club, ProductId));
}

economy::Price CompleteConvertibleRequest::Price(const model::Club& club) const
{
    return CalcPrice(club, ProductOf(club, ProductId), MeansOf(*this)).value();
}

void CompleteConvertibleRequest::Apply(model::Club& club)
{
    const engine::Ref<VOProductTemplate> result = FindResultOf(club, ProductOf(club, ProductId));
    RemoveProduct(club, ProductId, GetProductCount(club, ProductId));
    ResultUserProductId = AddProduct(club, result->Id, 1, ResultUserProductId)->Id;
}

const engine::Table MillCraftableCommand::kTable =
    model::DescribeChange<MillCraftableCommand>("millCraftable",
        {{"product_id", &MillCraftableCommand::ProductId}, {"amount", &MillCraftableCommand::Amount}});

void MillCraftableCommand::Apply(model::Club& club)
{
    const std::optional<CraftableInfo>& craftable = ProductOf(club, ProductId).CraftingInfo;
    if (!craftable)
        throw engine::Error(ProductId.Value() + " cannot be milled");
    RemoveProduct(club, ProductId, Amount);
    economy::ChangeBalance(club, economy::Currency::Dust, int64_t{craftable->DustGain} * Amount);
}

const engine::Table RemoveProductsCommand::kTable =
    model::DescribeChange<RemoveProductsCommand>("removeProductsFromWarehouse",
        {{"product_id", &RemoveProductsCommand::ProductId}, {"amount", &RemoveProductsCommand::Amount}});

void RemoveProductsCommand::Apply(model::Club& club)
{
    if (!ProductOf(club, ProductId).MayDiscard)
        throw engine::Error(ProductId.Value() + " cannot be thrown away");
    RemoveProduct(club, ProductId, Amount);
    club.Tell(ProductsDiscardedMessage{&club});
}

const engine::Table UnlockProductRequest::kTable =
    model::DescribeChange<UnlockProductRequest, economy::Paid>("unlockProduct",
        {
            {"price", &UnlockProductRequest::Cost},
            {"product_id", &UnlockProductRequest::ProductId},
            {"user_product_id", &UnlockProductRequest::UserProductId},
        });

void UnlockProductRequest::Apply(model::Club& club)
{
    UserProductId = UnlockProduct(club, ProductId, UserProductId)->Id;
}

}
