#pragma once

#include "model/economy/Currency.h"
#include "model/products/VOProductTemplate.h"
#include "model/triggers/UnlockableFeature.h"
#include "model/triggers/VOAction.h"

#include <optional>
#include <string>

// The actions that give the club something, open something to it or take that away.
namespace triggers {

struct GrantBalanceAction : IVisualizableAction {
    economy::Currency Currency{};

    void Execute(model::Club& club, ActionRun& run) const override;
    static const engine::Table kTable;
};

struct GrantXpAction : IVisualizableAction {
    void Execute(model::Club& club, ActionRun& run) const override;
    static const engine::Table kTable;
};

struct AddProductAction : IVisualizableAction {
    std::string ProductId;

    void Execute(model::Club& club, ActionRun& run) const override;
    static const engine::Table kTable;
};

// Draws once for each unit.
struct AddRandomProductOfCategoryAction : IVisualizableAction {
    products::ProductCategory Category{};
    std::optional<club::PlayerQuality> Quality; // With one, only consumables for such footballers are drawn.

    void Execute(model::Club& club, ActionRun& run) const override;
    static const engine::Table kTable;
};

struct AddBoosterAction : IVisualizableAction {
    std::string BoosterId;

    int Packs() const { return Amount < 1 ? 1 : Amount; }
    void Execute(model::Club& club, ActionRun& run) const override;
    static const engine::Table kTable;
};

struct UnlockProductAction : VOAction {
    std::string ProductId;

    void Execute(model::Club& club, ActionRun& run) const override;
    static const engine::Table kTable;
};

struct UnlockFeatureAction : VOAction {
    UnlockableFeature Feature{};

    void Execute(model::Club& club, ActionRun& run) const override;
    static const engine::Table kTable;
};

struct LockFeatureAction : VOAction {
    UnlockableFeature Feature{};

    void Execute(model::Club& club, ActionRun& run) const override;
    static const engine::Table kTable;
};

struct AddSpecialOfferAction : VOAction {
    std::string OfferId;

    void Execute(model::Club& club, ActionRun& run) const override;
    static const engine::Table kTable;
};

struct RemoveSpecialOfferAction : VOAction {
    std::string OfferId;

    void Execute(model::Club& club, ActionRun& run) const override;
    static const engine::Table kTable;
};

struct UnlockPaymentPackageAction : VOAction {
    std::string PackageId;

    void Execute(model::Club& club, ActionRun& run) const override;
    static const engine::Table kTable;
};

struct RemovePaymentPackageAction : VOAction {
    std::string PackageId;

    void Execute(model::Club& club, ActionRun& run) const override;
    static const engine::Table kTable;
};

}
