#include "model/triggers/RewardActions.h"

#include "engine/base/Table.h"
#include "model/Club.h"
#include "model/app/LevelChanges.h"
#include "model/boosters/BoosterChanges.h"
#include "model/economy/BalanceRules.h"
#include "model/economy/OfferChanges.h"
#include "model/economy/PaymentChanges.h"
#include "model/products/WarehouseRules.h"
#include "model/triggers/UnlockRules.h"

namespace triggers {

const engine::Table GrantBalanceAction::kTable = engine::Describe<GrantBalanceAction, IVisualizableAction>(
    "GrantBalanceAction", {{"currency", &GrantBalanceAction::Currency}});

void GrantBalanceAction::Execute(model::Club& club, ActionRun&) const
{
    economy::ChangeBalance(club, Currency, Amount);
}

const engine::Table GrantXpAction::kTable =
    engine::Describe<GrantXpAction, IVisualizableAction>("GrantXpAction");

void GrantXpAction::Execute(model::Club& club, ActionRun&) const { app::GrantXp(club, Amount); }

const engine::Table AddProductAction::kTable = engine::Describe<AddProductAction, IVisualizableAction>(
    "AddProductAction", {{"product_id", &AddProductAction::ProductId}});

void AddProductAction::Execute(model::Club& club, ActionRun& run) const
{
    if (Amount < 1)
        return;
    const auto id = run.Params.Get<core::MongoId>("user_product_id");
    run.Params.Add("user_product_id", products::AddProduct(club, ProductId, Amount, id)->Id);
}

const engine::Table AddRandomProductOfCategoryAction::kTable =
    engine::Describe<AddRandomProductOfCategoryAction, IVisualizableAction>(
        "AddRandomProductOfCategoryAction",
        {{"category", &AddRandomProductOfCategoryAction::Category},
            {"quality", &AddRandomProductOfCategoryAction::Quality}});

void AddRandomProductOfCategoryAction::Execute(model::Club& club, ActionRun& run) const
{
    std::vector<core::MongoId> candidates;
    for (const auto& product : club.Templates->Products->Templates) {
        if (product->Has(Category) && (!Quality || product->ConsumableQuality() == Quality))
            candidates.push_back(product->Id);
    }
    auto ids = run.Params.Get<std::vector<core::MongoId>>("user_product_ids");
    ids.resize(candidates.empty() || Amount < 1 ? 0 : Amount);
    for (core::MongoId& id : ids) {
        const int drawn = club.Draw(static_cast<int>(candidates.size()));
        id = products::AddProduct(club, candidates.at(drawn), 1, id)->Id;
    }
    run.Params.Add("user_product_ids", ids);
}

const engine::Table AddBoosterAction::kTable = engine::Describe<AddBoosterAction, IVisualizableAction>(
    "AddBoosterAction", {{"booster_id", &AddBoosterAction::BoosterId}});

void AddBoosterAction::Execute(model::Club& club, ActionRun& run) const
{
    auto ids = run.Params.Get<std::vector<core::MongoId>>("booster_ids");
    ids.resize(Packs());
    for (core::MongoId& id : ids)
        id = boosters::AddBooster(club, BoosterId, id);
    run.Params.Add("booster_ids", ids);
    run.Params.Add("booster_level", club.User->CurrentLevel);
    club.Tell(boosters::BoostersGrantedMessage{&club});
}

const engine::Table UnlockProductAction::kTable = engine::Describe<UnlockProductAction, VOAction>(
    "UnlockProductAction", {{"product_id", &UnlockProductAction::ProductId}});

void UnlockProductAction::Execute(model::Club& club, ActionRun& run) const
{
    const auto id = run.Params.Get<core::MongoId>("user_product_id");
    run.Params.Add("user_product_id", products::UnlockProduct(club, ProductId, id)->Id);
}

const engine::Table UnlockFeatureAction::kTable = engine::Describe<UnlockFeatureAction, VOAction>(
    "UnlockFeatureAction", {{"feature", &UnlockFeatureAction::Feature}});

void UnlockFeatureAction::Execute(model::Club& club, ActionRun&) const { UnlockFeature(club, Feature); }

const engine::Table LockFeatureAction::kTable = engine::Describe<LockFeatureAction, VOAction>(
    "LockFeatureAction", {{"feature", &LockFeatureAction::Feature}});

void LockFeatureAction::Execute(model::Club& club, ActionRun&) const { LockFeature(club, Feature); }

const engine::Table AddSpecialOfferAction::kTable = engine::Describe<AddSpecialOfferAction, VOAction>(
    "AddSpecialOfferAction", {{"offer_id", &AddSpecialOfferAction::OfferId}});

void AddSpecialOfferAction::Execute(model::Club& club, ActionRun&) const
{
    economy::AddSpecialOffer(club, OfferId);
}

const engine::Table RemoveSpecialOfferAction::kTable = engine::Describe<RemoveSpecialOfferAction, VOAction>(
    "RemoveSpecialOfferAction", {{"offer_id", &RemoveSpecialOfferAction::OfferId}});

void RemoveSpecialOfferAction::Execute(model::Club& club, ActionRun&) const
{
    economy::RemoveSpecialOffer(club, OfferId);
}

const engine::Table UnlockPaymentPackageAction::kTable =
    engine::Describe<UnlockPaymentPackageAction, VOAction>(
        "UnlockPaymentPackageAction", {{"package_id", &UnlockPaymentPackageAction::PackageId}});

void UnlockPaymentPackageAction::Execute(model::Club& club, ActionRun&) const
{
    economy::UnlockPaymentPackage(club, PackageId);
}

const engine::Table RemovePaymentPackageAction::kTable =
    engine::Describe<RemovePaymentPackageAction, VOAction>(
        "RemovePaymentPackageAction", {{"package_id", &RemovePaymentPackageAction::PackageId}});

void RemovePaymentPackageAction::Execute(model::Club& club, ActionRun&) const
{
    economy::RemovePaymentPackage(club, PackageId);
}

}
