#include "model/triggers/VOAction.h"

#include "engine/base/ComputedField.h"

#include <algorithm>

namespace triggers {
namespace {

const engine::Table& TableOf(const VOAction& action)
{
    const engine::Table* const table = engine::Table::Find(typeid(action));
    if (!table)
        throw engine::Error(engine::TypeName(typeid(action)) + " has no table");
    return *table;
}

const void* ValueOf(const VOAction& action, const engine::Field& field)
{
    return static_cast<const char*>(dynamic_cast<const void*>(&action)) + field.Offset;
}

}

const engine::Table VOAction::kTable =
    engine::Describe<VOAction>("VOAction", {engine::ComputedField<VOAction, &VOAction::Type>("type")});

const engine::Table VOActionWithChance::kTable = engine::Describe<VOActionWithChance>(
    "VOActionWithChance", {{"chance", &VOActionWithChance::Chance}, {"action", &VOActionWithChance::Action}});

const engine::Table IVisualizableAction::kTable =
    engine::Describe<IVisualizableAction, VOAction>("IVisualizableAction",
        {{"amount", &IVisualizableAction::Amount}, {"featured", &IVisualizableAction::Featured}});

std::string VOAction::Type() const { return TableOf(*this).Name; }

bool VOAction::IsEqual(const VOAction& to, std::initializer_list<std::string_view> ignore) const
{
    return typeid(*this) == typeid(to)
        && std::ranges::all_of(TableOf(to).AllFields(), [&](const engine::Field& field) {
               return std::ranges::count(ignore, field.Key) > 0
                   || engine::EqualValues(*field.Type, ValueOf(*this, field), ValueOf(to, field));
           });
}

void RunActions(model::Club& club, const Actions& actions, ActionParams& params,
    const engine::Ref<club::VOPlayer>& player)
{
    params.resize(actions.size());
    for (size_t i = 0; i < actions.size(); ++i) {
        ActionRun run{params[i], player};
        if (actions[i])
            actions[i]->Execute(club, run);
    }
}

std::optional<Refusal> MayExecute(
    const model::Club& club, const Actions& actions, const club::VOPlayer& player)
{
    for (const engine::Ref<VOAction>& action : actions) {
        if (std::optional<Refusal> refusal = action ? action->MayExecute(club, player) : std::nullopt)
            return refusal;
    }
    return std::nullopt;
}

}
