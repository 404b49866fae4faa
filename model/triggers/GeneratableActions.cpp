#include "model/triggers/GeneratableActions.h"

#include "engine/base/Json.h"
#include "engine/base/Table.h"

namespace triggers {

const engine::Table VOGeneratableAction::kTable = engine::Describe<VOGeneratableAction>("VOGeneratableAction",
    {{"min_amount", &VOGeneratableAction::MinAmount}, {"max_amount", &VOGeneratableAction::MaxAmount}});

const engine::Table* VOGeneratableAction::ClassFor(const engine::JsonValue& json)
{
    const std::string name(json["_id"].AsText());
    const engine::Table* const table = engine::Table::Find(name);
    if (!table || !table->DerivesFrom(kTable))
        throw engine::JsonError(name + " is not implemented");
    return table;
}

const engine::Table AddBoosterGeneratableAction::kTable =
    engine::Describe<AddBoosterGeneratableAction, VOGeneratableAction>(
        "AddBoosterGeneratableAction", {{"booster_id", &AddBoosterGeneratableAction::BoosterId}});

const engine::Table AddSpecificProductAction::kTable =
    engine::Describe<AddSpecificProductAction, VOGeneratableAction>(
        "AddSpecificProductAction", {{"product_id", &AddSpecificProductAction::ProductId}});

const engine::Table AddProductByCategoryAction::kTable =
    engine::Describe<AddProductByCategoryAction, VOGeneratableAction>(
        "AddProductByCategoryAction", {{"category", &AddProductByCategoryAction::Category}});

const engine::Table AddConsumableByQualityAction::kTable =
    engine::Describe<AddConsumableByQualityAction, VOGeneratableAction>("AddConsumableByQualityAction",
        {{"category", &AddConsumableByQualityAction::Category},
            {"quality", &AddConsumableByQualityAction::Quality}});

const engine::Table GrantSpecificBalanceAction::kTable =
    engine::Describe<GrantSpecificBalanceAction, VOGeneratableAction>(
        "GrantSpecificBalanceAction", {{"currency", &GrantSpecificBalanceAction::Currency}});

const engine::Table GrantXpRangeAction::kTable = engine::Describe<GrantXpRangeAction, VOGeneratableAction>(
    "GrantXpRangeAction", {{"scale_with_level", &GrantXpRangeAction::ScaleWithLevel}});

}
