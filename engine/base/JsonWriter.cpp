/*
 * Turns values into JSON by appending to one string. Value picks a writer by the kind of the type
 * and calls itself for fields, items and map entries, so nested data is written depth first.
 * Commas and line breaks come from Next, which runs before a key or value and relies on the flags
 * that Begin, End and Key leave for it. The caller pairs each Begin with its End and lets one
 * value follow each Key; the order of calls is not checked.
 */
#include "engine/base/Json.h"
#include "engine/base/Table.h"
#include "engine/base/Text.h"

#include <fmt/format.h>

#include <algorithm>
#include <cmath>

namespace engine {
namespace {

void AppendText(std::string& out, std::string_view text)
{
    std::string whole; // one damaged name must not make the whole document unreadable
    // Only bytes of 0x80 and above can belong to a damaged character, so plain ASCII skips the
    // round trip. The repaired copy must outlive this statement, since text is then a view of it.
    if (std::ranges::any_of(text, [](char c) { return static_cast<signed char>(c) < 0; }))
        text = whole = ToUtf8(ToCodePoints(text));
    out += '"';
    size_t written = 0;
    for (size_t i = 0; i < text.size(); ++i) {
        const char c = text[i];
        // Bytes that need no escape wait and are copied as one run. For a"b, i = 1 copies a,
        // writes \" and sets written to 2, and the append after the loop adds b.
        if (static_cast<unsigned char>(c) >= 0x20 && c != '"' && c != '\\')
            continue;
        out.append(text, written, i - written);
        written = i + 1;
        switch (c) {
        case '"':
            out += "\\\"";
            break;
        case '\\':
            out += "\\\\";
            break;
        case '\n':
            out += "\\n";
            break;
        case '\t':
            out += "\\t";
            break;
        case '\r':
            out += "\\r";
            break;
        default:
            fmt::format_to(std::back_inserter(out), "\\u{:04x}", static_cast<unsigned char>(c));
        }
    }
    out.append(text, written);
    out += '"';
}

}

void JsonWriter::NewLine()
{
    if (_style == JsonStyle::Indented)
        _text.append("\n").append(static_cast<size_t>(_depth) * 2, ' ');
}

void JsonWriter::Next()
{
    // The key has already brought its comma and line break, so its value follows directly.
    if (_afterKey) {
        _afterKey = false;
        return;
    }
    if (!_first)
        _text += ',';
    if (_depth > 0)
        NewLine();
    _first = false;
}

JsonWriter& JsonWriter::Begin(char bracket)
{
    Next();
    _text += bracket;
    ++_depth;
    _first = true;
    return *this;
}

JsonWriter& JsonWriter::End(char bracket)
{
    --_depth;
    // An empty object or list stays on one line, as {} or []. Otherwise the depth is already one
    // less, which aligns the bracket with the line that opened it.
    if (!_first)
        NewLine();
    _text += bracket;
    _first = false;
    return *this;
}

JsonWriter& JsonWriter::Key(std::string_view key)
{
    Next();
    AppendText(_text, key);
    _text += _style == JsonStyle::Indented ? ": " : ":";
    _afterKey = true;
    return *this;
}

JsonWriter& JsonWriter::Raw(std::string_view json)
{
    Next();
    _text += json;
    return *this;
}

JsonWriter& JsonWriter::Null() { return Raw("null"); }
JsonWriter& JsonWriter::Bool(bool value) { return Raw(value ? "true" : "false"); }
JsonWriter& JsonWriter::Integer(int64_t value) { return Raw(fmt::format_int(value).c_str()); }
JsonWriter& JsonWriter::Unsigned(uint64_t value) { return Raw(fmt::format_int(value).c_str()); }
JsonWriter& JsonWriter::Real(double value)
{
    return std::isfinite(value) ? Raw(fmt::format("{}", value)) : Null();
}
// Formats the float itself to get its shortest digits: 0.1f gives 0.1, but widened to double it
// would give 0.10000000149011612.
JsonWriter& JsonWriter::Real(float value)
{
    return std::isfinite(value) ? Raw(fmt::format("{}", value)) : Null();
}

JsonWriter& JsonWriter::Text(std::string_view value)
{
    Next();
    AppendText(_text, value);
    return *this;
}

JsonWriter& JsonWriter::Record(const Table& table, const void* record, const char* className)
{
    BeginObject();
    if (className)
        Key(kClassKey).Text(className);
    for (const Field& field : table.AllFields())
        Key(field.Key).Value(*field.Type, static_cast<const char*>(record) + field.Offset);
    return EndObject();
}

JsonWriter& JsonWriter::Value(const ValueType& type, const void* value)
{
    switch (type.Kind) {
    case ValueType::Bool:
        return Bool(*static_cast<const bool*>(value));
    case ValueType::Integer:
    case ValueType::Unsigned:
        return Raw(WriteText(type, value));
    case ValueType::Real:
        return type.Size == sizeof(float) ? Real(*static_cast<const float*>(value))
                                          : Real(*static_cast<const double*>(value));
    case ValueType::Text:
    case ValueType::Enum:
        return Text(WriteText(type, value));
    case ValueType::Json: {
        const std::string& text = static_cast<const JsonText*>(value)->Text;
        // An empty text would leave a key without a value, so null stands in for it.
        return text.empty() ? Null() : Raw(text);
    }
    case ValueType::Own:
        if (type.Shape->WriteJson)
            type.Shape->WriteJson(*this, value);
        else
            Text(type.Shape->WriteText(value));
        return *this;
    case ValueType::Record:
        return Record(*type.Class, value, nullptr);
    case ValueType::Ref: {
        if (!*static_cast<const std::shared_ptr<void>*>(value))
            return Null();
        // Record adds the field offsets of whole.Class to the address it gets, so it needs
        // whole.Object; the pointer in the Ref may point at a base part.
        const WholeRecord whole = WholeOf(type, value);
        if (!whole.Class)
            throw Error(fmt::format("a {} has no table and cannot be written", type.Target->name()));
        const bool named = _classes == JsonClasses::Named && whole.Class != type.Class;
        return Record(*whole.Class, whole.Object, named ? whole.Class->Name : nullptr);
    }
    case ValueType::List:
        BeginList();
        Walk(type, value, [&](const void*, const void* item) { Value(*type.Item, item); });
        return EndList();
    case ValueType::Optional:
        if (!type.Items->Count(value))
            return Null();
        Walk(type, value, [&](const void*, const void* item) { Value(*type.Item, item); });
        return *this;
    case ValueType::Map:
        BeginObject();
        Walk(type, value, [&](const void* key, const void* item) {
            Key(WriteText(*type.Key, key)).Value(*type.Item, item);
        });
        return EndObject();
    case ValueType::Handle:
        return Null();
    }
    return *this;
}

}
