/*
 * Describes entity records for reading from files and gives typed access to their properties.
 * Values are stored as text and converted at each call. The number getters fetch the text through
 * GetStringProperty and convert it with NumberOr, so an absent and an unreadable value take the
 * same path to the default.
 */
#include "animation/library/Entity.h"

#include "engine/base/Text.h"

#include <algorithm>

namespace animation {
namespace {

template <class T>
T NumberOr(const std::string& text, T defaultValue)
{
    // The reader writes into a local, so whatever a failed reading leaves there is dropped in
    // favour of the default.
    T value{};
    return engine::ReadText(*engine::ValueTypeOf<T>(), engine::Trim(text), &value) ? value : defaultValue;
}

}

const engine::Table Property::kTable = engine::Describe<Property>("AnimationEntityProperty",
    {{"Name", &Property::Name}, {"Value", &Property::Value}, {"Type", &Property::Type}});

const engine::Table Entity::kTable = engine::Describe<Entity>("AnimationEntity",
    {
        {"Id", &Entity::Id},
        {"SystemName", &Entity::SystemName},
        {"Name", &Entity::Name},
        {"Type", &Entity::Type},
        {"Properties", &Entity::Properties},
        {"Referencing", &Entity::Referencing},
    });

const engine::Table EntityImport::kTable =
    engine::Describe<EntityImport>("EntityImport", {{"Entities", &EntityImport::Entities}});

bool Entity::HasProperty(std::string_view key) const
{
    // Tells a property that is present, even with an empty value, from one that is absent, which
    // the getters' defaults cannot show.
    return std::ranges::count(Properties, key, &Property::Name) > 0;
}

std::string Entity::GetStringProperty(std::string_view key, std::string defaultValue) const
{
    const auto found = std::ranges::find(Properties, key, &Property::Name);
    // The default stands in only for a missing property; an empty value is returned as it is.
    return found == Properties.end() ? defaultValue : found->Value;
}

int Entity::GetIntProperty(std::string_view key, int defaultValue) const
{
    return NumberOr(GetStringProperty(key), defaultValue);
}

float Entity::GetFloatProperty(std::string_view key, float defaultValue) const
{
    return NumberOr(GetStringProperty(key), defaultValue);
}

bool Entity::GetBoolProperty(std::string_view key, bool defaultValue) const
{
    const std::string text = engine::ToLower(engine::Trim(GetStringProperty(key)));
    // "false" is ruled out before the number is read, or else it would count as unreadable and
    // give the default. So "2" is true, "0" is false, and "maybe" gives the default by way of 1 or
    // 0.
    return text == "true" || (text != "false" && NumberOr(text, defaultValue ? 1 : 0) != 0);
}

}
