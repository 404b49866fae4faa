#include "net/loose_json/JsonTable.h"

#include "engine/base/Errors.h"
#include "engine/base/Text.h"

namespace net {
namespace {

template <class... Kinds>
bool IsOneOf(const LooseValue& value)
{
    return (std::holds_alternative<Kinds>(value) || ...);
}

template <class T>
T Converted(const std::optional<T>& value, const std::string& identifier)
{
    if (!value)
        throw engine::InvalidCast(identifier + " cannot become a " + engine::TypeName(typeid(T)));
    return *value;
}

template <class T>
engine::Ref<T> ContainerOrNothing(const JsonTable& table, const std::string& identifier)
{
    const LooseValue& value = table.At(identifier);
    // The absent value yields an optional that holds an empty reference; a wrong kind yields no
    // optional at all, and that is what makes Converted throw.
    const bool fits = IsOneOf<std::monostate, engine::Ref<T>>(value);
    return Converted(fits ? std::optional(ContainerIn<T>(value)) : std::nullopt, identifier);
}

}

engine::Ref<JsonTable> JsonTable::GetSubtable(const std::string& identifier) const
{
    return ContainerOrNothing<JsonTable>(*this, identifier);
}

engine::Ref<JsonArray> JsonTable::ToArray(const std::string& identifier) const
{
    return ContainerOrNothing<JsonArray>(*this, identifier);
}

bool JsonTable::IsArray(const std::string& identifier) const
{
    return IsOneOf<engine::Ref<JsonArray>>(At(identifier));
}
bool JsonTable::IsTable(const std::string& identifier) const
{
    return IsOneOf<engine::Ref<JsonTable>>(At(identifier));
}

std::string JsonTable::ToJson(const std::string& identifier) const
{
    const LooseValue& value = At(identifier);
    return IsOneOf<engine::Ref<JsonObject>, std::string, bool, int32_t>(value) ? Json::Encode(value) : "";
}

// Encode takes an object only by reference, so the members are copied into a new JsonObject.
std::string JsonTable::ToJson() const { return Json::Encode(engine::MakeRef<JsonObject>(*this)); }

int JsonTable::ToInt(const std::string& identifier) const
{
    // A text must be a whole number: "2.5" throws, whereas the number 2.5 becomes 2 and 3.5
    // becomes 4.
    if (IsOneOf<std::string>(At(identifier)))
        return Converted(ParseInt(ToString(identifier)), identifier);
    const double rounded = engine::RoundHalfToEven(ToDouble(identifier));
    const int whole = engine::ToInt32(rounded);
    // No int equals a number outside its range, so 3000000000 fails this comparison and throws.
    return Converted(whole == rounded ? std::optional(whole) : std::nullopt, identifier);
}

double JsonTable::ToDouble(const std::string& identifier) const
{
    const LooseValue& value = At(identifier);
    // Flags are settled here because their text form is no number. The absent value differs from
    // true and gives 0.
    if (IsOneOf<std::monostate, bool>(value))
        return value == LooseValue(true) ? 1 : 0;
    return Converted(ParseDouble(TextFormOf(value)), identifier);
}

bool JsonTable::ToBoolean(const std::string& identifier) const
{
    // Numbers are true unless 0, so 0.5 is true. As a text, " TRUE " is true but "1" throws.
    if (!IsOneOf<std::string>(At(identifier)))
        return ToDouble(identifier) != 0;
    const std::string text = engine::ToLower(engine::Trim(ToString(identifier)));
    return Converted(
        text == "true" || text == "false" ? std::optional(text == "true") : std::nullopt, identifier);
}

}
