#pragma once

#include "model/core/EpochTime.h"
#include "model/core/MongoId.h"
#include "model/economy/VOPaymentPackage.h"
#include "model/triggers/VOAction.h"

#include <string>
#include <vector>

namespace economy {

// One entry of the catalogue: an amount of premium currency that a sponsor pays, or a timed package.
struct VOPaymentConfig {
    std::string PackageId;
    PaymentItemCategory PackageType{};
    int Value = 0; // premium currency
    int BonusValue = 0; // percent
    std::string Tier;
    bool IsBestPrice = false;
    int OfferDuration = 0;
    std::string IconName;
    triggers::Actions Actions; // A rule may replace them: ask RewardsOf.

    static const engine::Table kTable;
};

// How long the package of a catalogue entry stays open.
struct VOPaymentPackageTemplate {
    core::MongoId Id;
    triggers::Actions Actions;
    core::MongoId PackageId;
    int Duration = 0; // seconds
    int OriginalPrice = 0;

    static const engine::Table kTable;
};

// A set of rewards that rules give to catalogue entries.
struct VOPaymentItemTemplate {
    core::MongoId Id;
    triggers::Actions Actions;
    bool FirstPaymentItem = false;

    static const engine::Table kTable;
};

// The rule that entries of at least a value get a set of rewards, from a time on.
struct VOPaymentItemConfig {
    core::MongoId Id;
    core::EpochTime Start;
    int Threshold = 0;
    std::string PaymenItemId;

    static const engine::Table kTable;
};

struct GetPaymentPrototypesResponse {
    std::vector<engine::Ref<VOPaymentConfig>> PaymentConfigs;
    std::vector<engine::Ref<VOPaymentItemTemplate>> PaymentItems;
    std::vector<engine::Ref<VOPaymentPackageTemplate>> PaymentPackages;
    std::vector<engine::Ref<VOPaymentItemConfig>> PaymentItemConfigs;

    // Both return an empty record when there is none.
    engine::Ref<VOPaymentConfig> GetPaymentConfig(const std::string& packageId) const;
    engine::Ref<VOPaymentPackageTemplate> GetPackageTemplate(const std::string& packageId) const;
    // Returns the set of the first rule that applies to the entry. A timed package keeps its own rewards.
    const triggers::Actions& RewardsOf(const VOPaymentConfig& entry, const core::EpochTime& now) const;

    static const engine::Table kTable;
};

}
