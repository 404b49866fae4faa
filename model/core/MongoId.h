#pragma once

#include "engine/base/Ref.h"
#include "engine/base/Values.h"

#include <compare>
#include <cstdint>
#include <functional>
#include <string>
#include <string_view>
#include <vector>

namespace core {

// Names one thing that the server keeps: a user, a footballer, a product. Those from the server are any text;
// those made here are 24 hexadecimal digits. An empty one is none, and null in JSON.
class MongoId {
public:
    MongoId() = default;
    MongoId(std::string value)
        : _value(std::move(value))
    {
    }
    MongoId(std::string_view value)
        : _value(value)
    {
    }
    MongoId(const char* value)
        : _value(value)
    {
    }
    explicit MongoId(int64_t number)
        : _value(std::to_string(number))
    {
    }

    // Returns a new id for something that the game creates. The server takes over the same id.
    static MongoId CreateNew();

    const std::string& Value() const { return _value; }
    explicit operator bool() const { return !_value.empty(); }
    auto operator<=>(const MongoId&) const = default;

private:
    std::string _value;
};

// Returns the record with this id, or an empty Ref.
template <class T>
engine::Ref<T> FindById(const std::vector<engine::Ref<T>>& records, const MongoId& id)
{
    for (const engine::Ref<T>& record : records) {
        if (record->Id == id)
            return record;
    }
    return {};
}

}

template <>
struct std::hash<core::MongoId> {
    size_t operator()(const core::MongoId& id) const { return std::hash<std::string>()(id.Value()); }
};

template <>
struct engine::Form<core::MongoId> {
    static bool Read(std::string_view text, core::MongoId& id);
    static std::string Write(const core::MongoId& id) { return id.Value(); }
    // It also reads a number, or an object that has the id as "$id" or "oid".
    static bool Read(const JsonValue& json, core::MongoId& id);
    static void Write(JsonWriter& json, const core::MongoId& id);
};
