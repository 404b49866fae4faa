#pragma once

#include "model/economy/Currency.h"
#include "model/products/VOProductTemplate.h"

#include <string>

// The recipes from which a server may make up the rewards of a task. Data names them by their "_id".
namespace triggers {

struct VOGeneratableAction {
    virtual ~VOGeneratableAction() = default;
    virtual const char* GenerateType() const = 0; // Returns the kind of action that it makes.

    int MinAmount = 0;
    int MaxAmount = 0;

    static const engine::Table* ClassFor(const engine::JsonValue& json); // Throws for an unknown recipe.
    static const engine::Table kTable;
};

struct AddBoosterGeneratableAction : VOGeneratableAction {
    std::string BoosterId;

    const char* GenerateType() const override { return "AddBoosterAction"; }
    static const engine::Table kTable;
};

struct AddSpecificProductAction : VOGeneratableAction {
    std::string ProductId;

    const char* GenerateType() const override { return "AddProductAction"; }
    static const engine::Table kTable;
};

struct AddProductByCategoryAction : VOGeneratableAction {
    products::ProductCategory Category{};

    const char* GenerateType() const override { return "AddProductAction"; }
    static const engine::Table kTable;
};

struct AddConsumableByQualityAction : VOGeneratableAction {
    products::ProductCategory Category{};
    club::PlayerQuality Quality{};

    const char* GenerateType() const override { return "AddProductAction"; }
    static const engine::Table kTable;
};

struct GrantSpecificBalanceAction : VOGeneratableAction {
    economy::Currency Currency{};

    const char* GenerateType() const override { return "GrantBalanceAction"; }
    static const engine::Table kTable;
};

struct GrantXpRangeAction : VOGeneratableAction {
    GrantXpRangeAction() { MinAmount = MaxAmount = 1; }

    bool ScaleWithLevel = true;

    const char* GenerateType() const override { return "GrantXpAction"; }
    static const engine::Table kTable;
};

}
