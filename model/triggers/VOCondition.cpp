#include "model/triggers/VOCondition.h"

#include "engine/base/ComputedField.h"

#include <algorithm>

namespace triggers {

const engine::Table VOCondition::kTable = engine::Describe<VOCondition>("VOCondition",
    {
        engine::ComputedField<VOCondition, &VOCondition::Type>("type"),
        {"target", &VOCondition::Target},
        {"calc_start_count", &VOCondition::CalcStartCount},
        {"start_count", &VOCondition::StartCount},
        {"not_condition", &VOCondition::NotCondition},
    });

bool VOCondition::MayBeFulfilled(const model::Club& club) const
{
    if (ProgressSource() != Source::Record)
        return true;
    // Only the game knows a start count that it took itself, but none is below 0.
    if (CalcStartCount && StartCount == kNotTaken && NotCondition)
        return true;
    return IsFulfilledBy(CalcProgress(club), CalcStartCount ? std::max(StartCount, 0) : 0);
}

bool VOCondition::IsFulfilledBy(int progress, int startCount) const
{
    return (progress >= int64_t{EffectiveTarget()} + startCount) != NotCondition;
}

std::string VOCondition::Type() const { return engine::Table::Find(typeid(*this))->Name; }

}
