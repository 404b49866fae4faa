#pragma once

#include "engine/base/Ref.h"

#include <cstdint>
#include <optional>
#include <string>
#include <string_view>
#include <variant>

namespace net {

class JsonArray;
class JsonObject;
class JsonTable;

// A value of JSON that no table describes. The first kind is the absent value. Reading gives neither a 32-bit
// number nor a JsonTable.
using LooseValue = std::variant<std::monostate, bool, int32_t, int64_t, double, std::string,
    engine::Ref<JsonArray>, engine::Ref<JsonObject>, engine::Ref<JsonTable>>;

// Returns the list or object in a value, which is empty when it holds something else.
template <class T>
engine::Ref<T> ContainerIn(const LooseValue& value)
{
    const auto* const held = std::get_if<engine::Ref<T>>(&value);
    return held ? *held : nullptr;
}

// Returns a text as it is, a number in decimal and a flag as "True" or "False". Anything else gives "".
std::string TextFormOf(const LooseValue& value);

// These return nothing when the text, without the blanks around it, is no such number.
std::optional<int32_t> ParseInt(std::string_view text);
std::optional<double> ParseDouble(std::string_view text);

}
