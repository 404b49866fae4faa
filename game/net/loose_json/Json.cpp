/*
 * Turns JSON text into trees of LooseValue and back, and reads single values out of them
 * leniently. Decoding runs through Json::DecodeValue, which lets Read build the tree from the
 * parsed document; Encode walks a tree with Write. The number, flag and text getters of lists and
 * objects share GetString, so a number and a text that spells it read alike, and a missing item
 * ends as 0, false or "". At and DecodedAgain throw instead.
 */
#include "net/loose_json/Json.h"

#include "engine/base/Json.h"
#include "engine/base/Text.h"
#include "net/loose_json/JsonTable.h"

namespace net {
namespace {

using Kind = engine::JsonValue::Kind;

// Lists and objects are read recursively. A null becomes the absent value by way of the default
// case.
LooseValue Read(const engine::JsonValue& json)
{
    switch (json.GetKind()) {
    case Kind::Bool:
        return json.AsBool();
    case Kind::Integer:
        return json.AsInteger();
    case Kind::Real:
        return json.AsReal();
    case Kind::Text:
        return std::string(json.AsText());
    case Kind::List: {
        const auto list = engine::MakeRef<JsonArray>();
        json.ForEachItem([&](engine::JsonValue item) { list->push_back(Read(item)); });
        return list;
    }
    case Kind::Object: {
        const auto object = engine::MakeRef<JsonObject>();
        // If a key comes twice, the later value replaces the earlier one.
        json.ForEachMember([&](std::string_view key, engine::JsonValue member) {
            (*object)[std::string(key)] = Read(member);
        });
        return object;
    }
    default:
        return {};
    }
}

void Write(engine::JsonWriter& json, const LooseValue& value)
{
    std::visit(
        [&]<class T>(const T& held) {
            if constexpr (std::is_same_v<T, std::monostate>) {
                json.Null();
            } else if constexpr (std::is_arithmetic_v<T> || std::is_same_v<T, std::string>) {
                json.Value(held);
            } else if constexpr (std::is_same_v<T, engine::Ref<JsonArray>>) {
                json.BeginList();
                for (const LooseValue& item : *held)
                    Write(json, item);
                json.EndList();
            } else {
                // Only a JsonObject or a JsonTable gets here, and both are written alike. The
                // reference must not be empty, since it is followed unchecked.
                json.BeginObject();
                for (const auto& [key, member] : *held)
                    Write(json.Key(key), member);
                json.EndObject();
            }
        },
        value);
}

// Nothing is converted: 2 is read as an integer, so asking for a double throws. A text that is no
// JSON gives the absent value first, and so ends in InvalidCast too, not in a JsonError.
template <class T>
T DecodeExactly(std::string_view json)
{
    const LooseValue value = Json::DecodeValue(json);
    if (!std::holds_alternative<T>(value))
        throw engine::InvalidCast("this JSON is no " + engine::TypeName(typeid(T)));
    return std::get<T>(value);
}

}

// 3000000000 does not fit an int and gives 0, as does a flag, whose text form is no number.
int JsonArray::GetInt(size_t index) const { return ParseInt(GetString(index)).value_or(0); }
double JsonArray::GetDouble(size_t index) const { return ParseDouble(GetString(index)).value_or(0); }
bool JsonArray::GetBool(size_t index) const { return GetString(index) == "true" || GetString(index) == "1"; }
std::string JsonArray::GetString(size_t index) const
{
    return index < size() ? TextFormOf((*this)[index]) : "";
}

// A text item that holds {"a":1} gives an object, while one that holds [1] gives an empty
// reference.
engine::Ref<JsonObject> JsonArray::GetObject(size_t index) const
{
    return ContainerIn<JsonObject>(DecodedAgain(index));
}
engine::Ref<JsonArray> JsonArray::GetArray(size_t index) const
{
    return ContainerIn<JsonArray>(DecodedAgain(index));
}

LooseValue JsonArray::DecodedAgain(size_t index) const
{
    // The size is tested first, or the indexing would run past the end.
    if (index >= size() || std::holds_alternative<std::monostate>((*this)[index]))
        throw engine::OutOfRange("the list has nothing at " + std::to_string(index));
    return Json::DecodeValue(GetString(index));
}

const LooseValue& LooseMembers::At(const std::string& key) const
{
    // A member that holds the absent value counts as present and is returned.
    const LooseValue* const member = Find(key);
    if (!member)
        throw engine::OutOfRange("there is no member " + key);
    return *member;
}

// The way through a double is what admits a fraction: 2.9 gives 2 here, but 0 from a list.
int JsonObject::GetInt(const std::string& field) const { return engine::ToInt32(GetDouble(field)); }
double JsonObject::GetDouble(const std::string& field) const
{
    return ParseDouble(GetString(field)).value_or(0);
}

bool JsonObject::GetBool(const std::string& field) const
{
    // A flag's text form is "True", so it counts only because case is ignored.
    return engine::EqualsIgnoringCase(GetString(field), "true") || GetString(field) == "1";
}

std::string JsonObject::GetString(const std::string& field) const
{
    return Contains(field) ? TextFormOf(At(field)) : "";
}

std::string Json::Encode(const LooseValue& value)
{
    engine::JsonWriter json;
    Write(json, value);
    return json.Take();
}

LooseValue Json::DecodeValue(std::string_view json)
{
    try {
        // The document lasts only until this statement ends, so Read has to copy the texts it
        // returns.
        return Read(engine::JsonDocument(json).Root());
    } catch (const engine::JsonError&) {
        // A JSON null gives the same value, so a caller cannot tell the two apart.
        return {};
    }
}

engine::Ref<IJsonResult> Json::Decode(std::string_view json)
{
    const LooseValue value = DecodeValue(json);
    if (const auto list = ContainerIn<JsonArray>(value))
        return list;
    return ContainerIn<JsonObject>(value);
}

std::optional<std::string> Json::DecodeString(std::string_view json)
{
    const LooseValue value = DecodeValue(json);
    const auto* const text = std::get_if<std::string>(&value);
    return text ? std::optional(*text) : std::nullopt;
}

double Json::DecodeDouble(std::string_view json) { return DecodeExactly<double>(json); }
bool Json::DecodeBool(std::string_view json) { return DecodeExactly<bool>(json); }

}
