#include "model/app/StatisticRules.h"

#include "engine/base/Text.h"

namespace app {

float GetStatValue(const model::Club& club, const std::string& name)
{
    const auto found = club.User->Statistics.find(name);
    return found == club.User->Statistics.end() ? 0 : found->second;
}

void IncrementStat(model::Club& club, const std::string& name, float amount)
{
    SetStat(club, name, GetStatValue(club, name) + amount);
}

void SetStat(model::Club& club, const std::string& name, float value)
{
    const float old = GetStatValue(club, name);
    club.User->Statistics[name] = value;
    club.Tell(StatisticChangedMessage{&club, name, value, old});
}

std::string StatisticTypes::getProductCollectedField(const std::string& productId, std::string_view parkType)
{
    return engine::ToLower(parkType) + "_" + productId + TYPE_COLLECT;
}

std::string StatisticTypes::getCategoryCollectedField(std::string_view category)
{
    return "category_" + engine::ToLower(category) + TYPE_COLLECT;
}

}
