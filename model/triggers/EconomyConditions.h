#pragma once

#include "model/economy/Currency.h"
#include "model/triggers/VOCondition.h"

#include <string>

// The conditions on money, parts, the shop and offers.
namespace triggers {

// Both include equality.
NAMED_ENUM(CompareType, GreaterThan, LessThan)

struct BalanceChangedCondition : VOCondition {
    economy::Currency Currency{};

    int CalcProgress(const model::Club& club) const override;
    static const engine::Table kTable;
};

// It compares a balance with its target.
struct PlayerHasBalanceCondition : VOCondition {
    economy::Currency Currency{};
    triggers::CompareType CompareType{};

    int CalcProgress(const model::Club& club) const override;
    static const engine::Table kTable;
};

struct ProductNearCompletionCondition : VOCondition {
    float MissingPartsThreshold = 0;

    Source ProgressSource() const override { return Source::Registration; }
    int CalcProgress(const model::Club& club) const override;
    static const engine::Table kTable;
};

struct ShopItemsAvailableCondition : VOCondition {
    float AlreadyBuiltPercentage = 0; // of the buy limit, from 0 to 1

    Source ProgressSource() const override { return Source::Registration; }
    int CalcProgress(const model::Club& club) const override;
    static const engine::Table kTable;
};

struct SpecialOfferActiveCondition : VOCondition {
    std::string OfferId; // an id, "Any" or "None"

    Source ProgressSource() const override { return Source::Events; }
    int CalcProgress(const model::Club& club) const override;
    static const engine::Table kTable;
};

// It counts the offers that the player has not seen yet.
struct SpecialOffersChangedCondition : VOCondition {
    int CalcProgress(const model::Club& club) const override;
    static const engine::Table kTable;
};

struct PaymentPackageNotActiveCondition : VOCondition {
    std::string PackageId;

    int CalcProgress(const model::Club& club) const override;
    static const engine::Table kTable;
};

}
