#pragma once

#include "engine/base/OrderedMap.h"
#include "net/loose_json/LooseValue.h"

#include <vector>

// JSON without records, for whoever wants a few values of a text and forgives what is missing.
namespace net {

// A list or an object. The function for the other kind returns null.
class IJsonResult {
public:
    virtual ~IJsonResult() = default;
    virtual JsonObject* ToObject() { return nullptr; }
    virtual JsonArray* ToArray() { return nullptr; }
};

class JsonArray final : public IJsonResult, public std::vector<LooseValue> {
public:
    JsonArray* ToArray() override { return this; }

    // These read the item's text form, and give 0, false or "" for what is missing or unreadable.
    int GetInt(size_t index) const; // A decimal point makes it unreadable.
    double GetDouble(size_t index) const;
    bool GetBool(size_t index) const; // Only "true" and "1" are true, so a flag is not.
    std::string GetString(size_t index) const;

    // These decode the item's text again. An item that is missing or absent throws.
    engine::Ref<JsonObject> GetObject(size_t index) const;
    engine::Ref<JsonArray> GetArray(size_t index) const;

private:
    LooseValue DecodedAgain(size_t index) const;
};

// The members of a JsonObject or a JsonTable, in the order in which they came.
class LooseMembers : public engine::OrderedMap<std::string, LooseValue> {
public:
    using OrderedMap::OrderedMap;

    const LooseValue& At(const std::string& key) const; // Throws when there is none.
};

class JsonObject final : public IJsonResult, public LooseMembers {
public:
    JsonObject() = default;
    explicit JsonObject(const LooseMembers& members)
        : LooseMembers(members)
    {
    }

    JsonObject* ToObject() override { return this; }

    // These read the member's text form, and give 0, false or "" for what is missing or unreadable.
    int GetInt(const std::string& field) const; // A fraction is cut off.
    double GetDouble(const std::string& field) const;
    bool GetBool(const std::string& field) const; // "true" in any case and "1" are true.
    std::string GetString(const std::string& field) const;

    // These are empty for a member of another kind. One that is missing throws.
    engine::Ref<JsonObject> GetObject(const std::string& field) const
    {
        return ContainerIn<JsonObject>(At(field));
    }
    engine::Ref<JsonArray> GetArray(const std::string& field) const
    {
        return ContainerIn<JsonArray>(At(field));
    }
};

class Json {
public:
    static std::string Encode(const LooseValue& value);
    static LooseValue DecodeValue(std::string_view json); // A text that is no JSON gives the absent value.

    static engine::Ref<IJsonResult> Decode(
        std::string_view json); // It is empty unless it is a list or an object.
    static std::optional<std::string> DecodeString(std::string_view json);
    // These two throw InvalidCast for anything else, also for a whole number.
    static double DecodeDouble(std::string_view json);
    static bool DecodeBool(std::string_view json);
};

}
