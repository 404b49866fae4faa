#pragma once

#include "engine/base/Errors.h"
#include "engine/base/Values.h"

#include <cstdint>
#include <functional>
#include <memory>
#include <string>
#include <string_view>

namespace engine {

// Thrown when a text is no JSON or does not fit the type that it is read as. The message says where.
struct JsonError : Error {
    using Error::Error;
};

// One value of a parsed document. Looking for something in a value that does not have it gives an absent one,
// which behaves as null.
class JsonValue {
public:
    enum class Kind { Absent, Null, Bool, Integer, Real, Text, List, Object };

    JsonValue() = default;

    Kind GetKind() const;
    bool IsNull() const { return GetKind() <= Kind::Null; }
    explicit operator bool() const { return !IsNull(); }

    // These return the value as that type, or the fallback when it is something else.
    bool AsBool(bool fallback = false) const;
    int64_t AsInteger(int64_t fallback = 0) const;
    double AsReal(double fallback = 0) const;
    std::string_view AsText(std::string_view fallback = {}) const;

    // Returns the member of an object with this key, preferring the exact letter case.
    JsonValue operator[](std::string_view key) const;
    JsonValue operator[](size_t index) const; // an item of a list
    size_t Count() const; // of a list or object

    void ForEachItem(const std::function<void(JsonValue)>& visit) const;
    void ForEachMember(const std::function<void(std::string_view key, JsonValue)>& visit) const;

    // Returns the value as compact JSON, or an empty text when it is absent.
    std::string ToText() const;

private:
    friend class JsonDocument;
    friend struct JsonAccess;

    const void* _document = nullptr;
    size_t _place = 0;
};

struct JsonLimits {
    size_t Bytes = 64 << 20;
    size_t Depth = 100;
};

// A parsed text; its values live as long as it does.
class JsonDocument {
public:
    explicit JsonDocument(std::string_view text, const JsonLimits& limits = {});
    ~JsonDocument();
    JsonDocument(const JsonDocument&) = delete;
    JsonDocument& operator=(const JsonDocument&) = delete;

    JsonValue Root() const { return _root; }

private:
    struct Parser;
    std::unique_ptr<Parser> _parser;
    JsonValue _root;
};

enum class JsonStyle { Compact, Indented };
// With Named, records of a derived class name their class, so that the text reads back as the same tree.
enum class JsonClasses { Unnamed, Named };
inline constexpr std::string_view kClassKey = "$class";

// Builds a JSON text from front to back.
class JsonWriter {
public:
    explicit JsonWriter(JsonStyle style = JsonStyle::Compact, JsonClasses classes = JsonClasses::Unnamed)
        : _style(style)
        , _classes(classes)
    {
    }

    JsonWriter& BeginObject() { return Begin('{'); }
    JsonWriter& EndObject() { return End('}'); }
    JsonWriter& BeginList() { return Begin('['); }
    JsonWriter& EndList() { return End(']'); }
    JsonWriter& Key(std::string_view key);

    JsonWriter& Null();
    JsonWriter& Bool(bool value);
    JsonWriter& Integer(int64_t value);
    JsonWriter& Unsigned(uint64_t value);
    JsonWriter& Real(double value);
    JsonWriter& Real(float value);
    JsonWriter& Text(std::string_view value);
    JsonWriter& Raw(std::string_view json); // a text that is JSON already

    // Writes any value that has a table, a Form or a plain type.
    template <class T>
    JsonWriter& Value(const T& value)
    {
        return Value(*ValueTypeOf<T>(), &value);
    }
    JsonWriter& Value(const ValueType& type, const void* value);

    const std::string& Result() const { return _text; }
    std::string Take() { return std::move(_text); }

private:
    JsonWriter& Begin(char bracket);
    JsonWriter& End(char bracket);
    JsonWriter& Record(const Table& table, const void* record, const char* className);
    void Next();
    void NewLine();

    JsonStyle _style;
    JsonClasses _classes;
    std::string _text;
    int _depth = 0;
    bool _first = true;
    bool _afterKey = false;
};

// Says what reading does with records and lists that are there already. Extend fills records in place and
// appends to lists; Replace makes both anew.
enum class Existing { Extend, Replace };

// Reading follows one rule everywhere: exact key first, then any letter case; absent keys leave the value
// alone; null resets it to what it is in a new record; a record behind a Ref is of the class that its "type"
// names.
void ReadJson(
    const JsonValue& json, const ValueType& type, void* value, Existing existing = Existing::Extend);
void ReadJson(
    std::string_view text, const ValueType& type, void* value, Existing existing = Existing::Extend);

template <class T>
void ReadJson(const JsonValue& json, T& value, Existing existing = Existing::Extend)
{
    ReadJson(json, *ValueTypeOf<T>(), &value, existing);
}

template <class T>
void ReadJson(std::string_view text, T& value, Existing existing = Existing::Extend)
{
    ReadJson(text, *ValueTypeOf<T>(), &value, existing);
}

template <class T>
T FromJson(std::string_view text)
{
    T value{};
    ReadJson(text, value);
    return value;
}

template <class T>
std::string ToJson(const T& value, JsonStyle style = JsonStyle::Compact)
{
    JsonWriter writer(style);
    writer.Value(value);
    return writer.Take();
}

}
