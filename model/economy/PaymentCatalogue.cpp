#include "model/economy/PaymentCatalogue.h"

#include "engine/base/Table.h"

namespace economy {

const engine::Table VOPaymentConfig::kTable = engine::Describe<VOPaymentConfig>("VOPaymentConfig",
    {
        {"package_name", &VOPaymentConfig::PackageId},
        {"type", &VOPaymentConfig::PackageType},
        {"coins", &VOPaymentConfig::Value},
        {"bonus", &VOPaymentConfig::BonusValue},
        {"tier", &VOPaymentConfig::Tier},
        {"isBestPrice", &VOPaymentConfig::IsBestPrice},
        {"duration", &VOPaymentConfig::OfferDuration},
        {"icon", &VOPaymentConfig::IconName},
        {"rewards", &VOPaymentConfig::Actions},
    });

const engine::Table VOPaymentPackageTemplate::kTable =
    engine::Describe<VOPaymentPackageTemplate>("VOPaymentPackageTemplate",
        {
            {"_id", &VOPaymentPackageTemplate::Id},
            {"rewards", &VOPaymentPackageTemplate::Actions},
            {"package_id", &VOPaymentPackageTemplate::PackageId},
            {"duration", &VOPaymentPackageTemplate::Duration},
            {"original_price", &VOPaymentPackageTemplate::OriginalPrice},
        });

const engine::Table VOPaymentItemTemplate::kTable =
    engine::Describe<VOPaymentItemTemplate>("VOPaymentItemTemplate",
        {
            {"_id", &VOPaymentItemTemplate::Id},
            {"rewards", &VOPaymentItemTemplate::Actions},
            {"first_payment", &VOPaymentItemTemplate::FirstPaymentItem},
        });

const engine::Table VOPaymentItemConfig::kTable = engine::Describe<VOPaymentItemConfig>("VOPaymentItemConfig",
    {
        {"_id", &VOPaymentItemConfig::Id},
        {"start", &VOPaymentItemConfig::Start},
        {"threshold", &VOPaymentItemConfig::Threshold},
        {"payment_item", &VOPaymentItemConfig::PaymenItemId},
    });

const engine::Table GetPaymentPrototypesResponse::kTable =
    engine::Describe<GetPaymentPrototypesResponse>("GetPaymentPrototypesResponse",
        {
            {"payment_configs", &GetPaymentPrototypesResponse::PaymentConfigs},
            {"payment_items", &GetPaymentPrototypesResponse::PaymentItems},
            {"payment_packages", &GetPaymentPrototypesResponse::PaymentPackages},
            {"payment_item_configs", &GetPaymentPrototypesResponse::PaymentItemConfigs},
        });

engine::Ref<VOPaymentConfig> GetPaymentPrototypesResponse::GetPaymentConfig(
    const std::string& packageId) const
{
    for (const engine::Ref<VOPaymentConfig>& entry : PaymentConfigs) {
        if (entry->PackageId == packageId)
            return entry;
    }
    return {};
}

engine::Ref<VOPaymentPackageTemplate> GetPaymentPrototypesResponse::GetPackageTemplate(
    const std::string& packageId) const
{
    for (const engine::Ref<VOPaymentPackageTemplate>& package : PaymentPackages) {
        if (package->PackageId.Value() == packageId)
            return package;
    }
    return {};
}

const triggers::Actions& GetPaymentPrototypesResponse::RewardsOf(
    const VOPaymentConfig& entry, const core::EpochTime& now) const
{
    if (GetPackageTemplate(entry.PackageId))
        return entry.Actions;
    for (const engine::Ref<VOPaymentItemConfig>& rule : PaymentItemConfigs) {
        if (entry.Value < rule->Threshold || (rule->Start && now < rule->Start))
            continue;
        const auto set = core::FindById(PaymentItems, rule->PaymenItemId);
        return set ? set->Actions : entry.Actions;
    }
    return entry.Actions;
}

}
