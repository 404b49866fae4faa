/*
 * Turns fixed-point numbers, vectors and quaternions into text and JSON and back. Text goes
 * through double, component by component, while JSON carries the raw integers. The forms of the
 * composite types only list their fields, readers as pointers and writers as values, and leave the
 * work to the shared helpers. The order of these lists is the format, so a reader and its writer
 * must keep the same one.
 */
#include "engine/physics/FixedForms.h"

#include "engine/base/Json.h"
#include "engine/base/Table.h"
#include "engine/base/Text.h"

namespace engine {
namespace {

bool ReadComponents(std::string_view text, std::initializer_list<Fixed*> components)
{
    std::vector<std::string_view> words = Split(text, ' ');
    // Empty words are dropped before counting, so that extra spaces do not make a vector look too
    // long.
    std::erase(words, std::string_view());
    if (words.size() != components.size())
        return false;
    // Components are stored as they are read. When a later word is no number, the earlier ones
    // have already been overwritten, so a caller must not use the value after false.
    for (size_t i = 0; Fixed* const component : components) {
        if (!Form<Fixed>::Read(words[i++], *component))
            return false;
    }
    return true;
}

std::string WriteComponents(std::initializer_list<Fixed> components)
{
    std::string text;
    for (const Fixed component : components)
        text += (text.empty() ? "" : " ") + Form<Fixed>::Write(component);
    return text;
}

bool ReadComponents(const JsonValue& json, std::initializer_list<Fixed*> components)
{
    const bool isList = json.GetKind() == JsonValue::Kind::List;
    // The loop runs over the components, not the list, so items beyond the last component are
    // ignored.
    for (size_t i = 0; Fixed* const component : components) {
        const JsonValue item = json[i++];
        if (isList && item.GetKind() != JsonValue::Kind::Integer)
            return false;
        *component = Fixed::FromRaw(item.AsInteger());
    }
    return true;
}

void WriteComponents(JsonWriter& json, std::initializer_list<Fixed> components)
{
    json.BeginList();
    // 0.5 and -2 are written as 2147483648 and -8589934592.
    for (const Fixed component : components)
        json.Integer(component.Raw);
    json.EndList();
}

}

bool Form<Fixed>::Read(std::string_view text, Fixed& value)
{
    double number = 0;
    if (!ReadText(*ValueTypeOf<double>(), text, &number))
        return false;
    // Reached only when the whole read succeeded, so value keeps its old content otherwise. Digits
    // finer than the fraction are cut: "0.1" gives the same raw value as Fixed::Tenth.
    value = Fixed(number);
    return true;
}

std::string Form<Fixed>::Write(const Fixed& value)
{
    // A double holds 53 bits, so this is exact for sizes below 2097152; beyond that the lowest
    // bits may be rounded away.
    const auto number = static_cast<double>(value);
    return WriteText(*ValueTypeOf<double>(), &number);
}

bool Form<FixedVector2>::Read(std::string_view text, FixedVector2& value)
{
    return ReadComponents(text, {&value.X, &value.Y});
}

std::string Form<FixedVector2>::Write(const FixedVector2& value)
{
    return WriteComponents({value.X, value.Y});
}

bool Form<FixedVector2>::Read(const JsonValue& json, FixedVector2& value)
{
    return ReadComponents(json, {&value.X, &value.Y});
}

void Form<FixedVector2>::Write(JsonWriter& json, const FixedVector2& value)
{
    WriteComponents(json, {value.X, value.Y});
}

bool Form<FixedVector3>::Read(std::string_view text, FixedVector3& value)
{
    return ReadComponents(text, {&value.X, &value.Y, &value.Z});
}

std::string Form<FixedVector3>::Write(const FixedVector3& value)
{
    return WriteComponents({value.X, value.Y, value.Z});
}

bool Form<FixedVector3>::Read(const JsonValue& json, FixedVector3& value)
{
    return ReadComponents(json, {&value.X, &value.Y, &value.Z});
}

void Form<FixedVector3>::Write(JsonWriter& json, const FixedVector3& value)
{
    WriteComponents(json, {value.X, value.Y, value.Z});
}

bool Form<FixedQuaternion>::Read(std::string_view text, FixedQuaternion& value)
{
    return ReadComponents(text, {&value.X, &value.Y, &value.Z, &value.W});
}

std::string Form<FixedQuaternion>::Write(const FixedQuaternion& value)
{
    return WriteComponents({value.X, value.Y, value.Z, value.W});
}

bool Form<FixedQuaternion>::Read(const JsonValue& json, FixedQuaternion& value)
{
    return ReadComponents(json, {&value.X, &value.Y, &value.Z, &value.W});
}

void Form<FixedQuaternion>::Write(JsonWriter& json, const FixedQuaternion& value)
{
    WriteComponents(json, {value.X, value.Y, value.Z, value.W});
}

}
