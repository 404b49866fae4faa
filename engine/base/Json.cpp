#include "engine/base/Json.h"

#include "engine/base/Table.h"
#include "engine/base/Text.h"

#include <fmt/format.h>
#include <simdjson.h>

#include <atomic>
#include <bit>
#include <cstring>

namespace engine {

using simdjson::dom::element;
using simdjson::dom::element_type;

// A JsonValue is the parser's own element, hidden from everybody who only reads.
struct JsonAccess {
    static JsonValue Wrap(const element& found)
    {
        static_assert(sizeof(element) == sizeof(JsonValue));
        JsonValue value;
        std::memcpy(static_cast<void*>(&value), &found, sizeof(element));
        return value;
    }
    static element Unwrap(const JsonValue& value)
    {
        element found;
        std::memcpy(static_cast<void*>(&found), &value, sizeof(element));
        return found;
    }
};

JsonValue::Kind JsonValue::GetKind() const
{
    if (!_document)
        return Kind::Absent;
    switch (JsonAccess::Unwrap(*this).type()) {
    case element_type::ARRAY:
        return Kind::List;
    case element_type::OBJECT:
        return Kind::Object;
    case element_type::INT64:
    case element_type::UINT64:
        return Kind::Integer;
    case element_type::DOUBLE:
        return Kind::Real;
    case element_type::STRING:
        return Kind::Text;
    case element_type::BOOL:
        return Kind::Bool;
    case element_type::NULL_VALUE:
        return Kind::Null;
    }
    return Kind::Absent;
}

bool JsonValue::AsBool(bool fallback) const
{
    bool value = fallback;
    return _document && !JsonAccess::Unwrap(*this).get(value) ? value : fallback;
}

int64_t JsonValue::AsInteger(int64_t fallback) const
{
    int64_t value = fallback;
    return _document && !JsonAccess::Unwrap(*this).get(value) ? value : fallback;
}

double JsonValue::AsReal(double fallback) const
{
    double value = fallback;
    return _document && !JsonAccess::Unwrap(*this).get(value) ? value : fallback;
}

std::string_view JsonValue::AsText(std::string_view fallback) const
{
    std::string_view value = fallback;
    return _document && !JsonAccess::Unwrap(*this).get(value) ? value : fallback;
}

JsonValue JsonValue::operator[](std::string_view key) const
{
    simdjson::dom::object object;
    if (!_document || JsonAccess::Unwrap(*this).get(object))
        return {};
    element found;
    if (!object.at_key(key).get(found))
        return JsonAccess::Wrap(found);
    for (const auto& member : object) {
        if (EqualsIgnoringCase(member.key, key))
            return JsonAccess::Wrap(member.value);
    }
    return {};
}

JsonValue JsonValue::operator[](size_t index) const
{
    simdjson::dom::array list;
    element found;
    if (!_document || JsonAccess::Unwrap(*this).get(list) || list.at(index).get(found))
        return {};
    return JsonAccess::Wrap(found);
}

size_t JsonValue::Count() const
{
    size_t count = 0;
    ForEachItem([&](JsonValue) { ++count; });
    ForEachMember([&](std::string_view, JsonValue) { ++count; });
    return count;
}

void JsonValue::ForEachItem(const std::function<void(JsonValue)>& visit) const
{
    simdjson::dom::array list;
    if (!_document || JsonAccess::Unwrap(*this).get(list))
        return;
    for (const element item : list)
        visit(JsonAccess::Wrap(item));
}

void JsonValue::ForEachMember(const std::function<void(std::string_view, JsonValue)>& visit) const
{
    simdjson::dom::object object;
    if (!_document || JsonAccess::Unwrap(*this).get(object))
        return;
    for (const auto& member : object)
        visit(member.key, JsonAccess::Wrap(member.value));
}

std::string JsonValue::ToText() const
{
    return _document ? simdjson::minify(JsonAccess::Unwrap(*this)) : std::string();
}

// A few parsers keep their memory for the next document. All threads share them, so that this memory does not
// grow with the number of threads.
struct JsonDocument::Parser {
    simdjson::dom::parser parser;
    std::string text; // a copy with the room behind it that the parser reads into

    static std::unique_ptr<Parser> Take()
    {
        for (std::atomic<Parser*>& place : idle) {
            if (Parser* const found = place.exchange(nullptr))
                return std::unique_ptr<Parser>(found);
        }
        return std::make_unique<Parser>();
    }

    static void Keep(std::unique_ptr<Parser> used)
    {
        for (std::atomic<Parser*>& place : idle) {
            if (used)
                used.reset(place.exchange(used.release()));
        }
    }

    static inline std::atomic<Parser*> idle[4];
};

JsonDocument::JsonDocument(std::string_view text, const JsonLimits& limits)
{
    if (text.starts_with("\xEF\xBB\xBF"))
        text.remove_prefix(3);
    if (text.size() > limits.Bytes)
        throw JsonError(fmt::format("JSON of {} bytes, more than {}", text.size(), limits.Bytes));
    _parser = Parser::Take();
    simdjson::dom::parser& parser = _parser->parser;
    if (parser.capacity() < text.size() || parser.max_depth() != limits.Depth) {
        if (parser.allocate(std::max(text.size(), parser.capacity()), limits.Depth))
            throw JsonError("no memory for the JSON");
    }
    element root;
    std::string& copy = _parser->text;
    copy.reserve(text.size() + simdjson::SIMDJSON_PADDING);
    copy.assign(text);
    if (const auto error = parser.parse(copy.data(), copy.size(), false).get(root))
        throw JsonError(fmt::format("no JSON: {}", simdjson::error_message(error)));
    _root = JsonAccess::Wrap(root);
}

JsonDocument::~JsonDocument()
{
    constexpr size_t kWorthKeeping = 16 << 20;
    if (_parser->parser.capacity() <= kWorthKeeping)
        Parser::Keep(std::move(_parser));
}

namespace {

// Where in the document the reading is, for error messages.
struct Place {
    const Place* outer;
    const std::string_view* key; // null for items of lists; not a copy, which would cost time for every value
    size_t index;

    std::string Path() const
    {
        if (!outer)
            return "the document";
        const std::string above = outer->outer ? outer->Path() : "";
        return key ? above + (above.empty() ? "" : ".") + std::string(*key)
                   : fmt::format("{}[{}]", above, index);
    }
};

class Reader {
public:
    explicit Reader(Existing existing)
        : _existing(existing)
    {
    }

    void Read(const element& json, const ValueType& type, void* value, const Place& place)
    {
        switch (type.Kind) {
        case ValueType::Bool:
            *static_cast<bool*>(value) = IsTrue(json);
            return;
        case ValueType::Integer:
        case ValueType::Unsigned:
            ReadInteger(json, type, value, place);
            return;
        case ValueType::Real: {
            const double number = Number(json, place);
            if (type.Size == sizeof(float))
                *static_cast<float*>(value) = static_cast<float>(number);
            else
                *static_cast<double*>(value) = number;
            return;
        }
        case ValueType::Text: {
            std::string_view text;
            if (json.get(text)) {
                if (json.is_object() || json.is_array())
                    Refuse("a text", json, place);
                *static_cast<std::string*>(value) = simdjson::minify(json); // 17 reads as "17"
                return;
            }
            *static_cast<std::string*>(value) = text;
            return;
        }
        case ValueType::Enum: {
            std::string_view name;
            int64_t number = 0;
            if (json.get(number)) {
                const std::optional<int64_t> found = json.get(name) ? std::nullopt : type.Names().Find(name);
                if (!found)
                    Refuse(("one of " + type.Names().Name).c_str(), json, place);
                number = *found;
            }
            std::memcpy(value, &number, type.Size);
            return;
        }
        case ValueType::Json:
            static_cast<JsonText*>(value)->Text = simdjson::minify(json);
            return;
        case ValueType::Own:
            ReadOwn(json, type, value, place);
            return;
        case ValueType::Record:
            ReadRecord(json, *type.Class, value, place);
            return;
        case ValueType::Ref:
            ReadRef(json, type, value, place);
            return;
        case ValueType::List:
            ReadList(json, type, value, place);
            return;
        case ValueType::Optional: {
            if (json.is_null()) {
                type.Items->Clear(value);
                return;
            }
            void* item = nullptr;
            if (_existing == Existing::Extend)
                Walk(type, value, [&](const void*, const void* there) { item = const_cast<void*>(there); });
            Read(json, *type.Item, item ? item : type.Items->Add(value, nullptr, nullptr), place);
            return;
        }
        case ValueType::Map:
            ReadMap(json, type, value, place);
            return;
        case ValueType::Handle:
            Refuse("a scene object", json, place);
        }
    }

private:
    [[noreturn]] static void Refuse(const char* wanted, const element& json, const Place& place)
    {
        throw JsonError(
            fmt::format("{} should be {}, not {:.60}", place.Path(), wanted, simdjson::minify(json)));
    }

    // The server writes flags as true, 1 or "1"; whatever else it writes means no.
    static bool IsTrue(const element& json)
    {
        bool flag = false;
        int64_t number = 0;
        std::string_view text;
        if (!json.get(flag))
            return flag;
        if (!json.get(number))
            return number == 1;
        return !json.get(text) && text == "1";
    }

    static double Number(const element& json, const Place& place)
    {
        double number = 0;
        std::string_view text;
        if (json.get(number) && (json.get(text) || !ReadText(*ValueTypeOf<double>(), text, &number)))
            Refuse("a number", json, place);
        return number;
    }

    static void ReadInteger(const element& json, const ValueType& type, void* value, const Place& place)
    {
        int64_t number = 0;
        if (!json.get(number) && type.Size == sizeof(int32_t) && number == static_cast<int32_t>(number)
            && type.Kind == ValueType::Integer) {
            std::memcpy(value, &number, sizeof(int32_t)); // nearly all of them
            return;
        }
        uint64_t large = 0;
        if (json.get(number)) {
            if (!json.get(large))
                number = static_cast<int64_t>(large);
            else
                number = ToInt64(RoundHalfToEven(Number(json, place)));
        }
        const int unused = 64 - 8 * static_cast<int>(type.Size);
        const int64_t kept = type.Kind == ValueType::Unsigned
            ? static_cast<int64_t>(static_cast<uint64_t>(number) << unused >> unused)
            : number << unused >> unused;
        if (kept != number)
            Refuse("a smaller number", json, place);
        std::memcpy(value, &number, type.Size);
    }

    static void ReadOwn(const element& json, const ValueType& type, void* value, const Place& place)
    {
        if (type.Shape->ReadJson) {
            if (!type.Shape->ReadJson(JsonAccess::Wrap(json), value))
                Refuse("of another form", json, place);
            return;
        }
        std::string_view text;
        std::string written;
        if (json.get(text)) {
            if (json.is_object() || json.is_array())
                Refuse("a text", json, place);
            text = written = simdjson::minify(json);
        }
        if (!type.Shape->ReadText(text, value))
            Refuse("of another form", json, place);
    }

    void ReadRecord(const element& json, const Table& table, void* record, const Place& place)
    {
        simdjson::dom::object object;
        if (json.get(object))
            Refuse(table.Name, json, place);
        const std::vector<Field>& fields = table.AllFields();
        size_t next = 0; // members mostly come in the order of the fields
        for (const auto& [key, member] : object) {
            const Field* field = nullptr;
            if (next < fields.size() && fields[next].Key == key)
                field = &fields[next];
            else
                field = table.FindField(key);
            if (!field)
                continue;
            next = static_cast<size_t>(field - fields.data()) + 1;
            void* value = static_cast<char*>(record) + field->Offset;
            if (member.is_null()) {
                if (field->Type->Kind == ValueType::Own && field->Type->Shape->ReadJson
                    && field->Type->Shape->ReadJson({}, value))
                    continue;
                CopyValue(*field->Type, value, static_cast<const char*>(table.Fresh()) + field->Offset);
                continue;
            }
            Read(member, *field->Type, value, Place{&place, &key, 0});
        }
    }

    void ReadRef(const element& json, const ValueType& type, void* value, const Place& place)
    {
        auto& owner = *static_cast<std::shared_ptr<void>*>(value);
        if (json.is_null()) {
            owner = nullptr;
            return;
        }
        if (!type.Class)
            Refuse("of a class that the program knows", json, place);
        if (owner && _existing == Existing::Extend) {
            const WholeRecord whole = WholeOf(type, value);
            ReadRecord(json, whole.Class ? *whole.Class : *type.Class, whole.Object, place);
            return;
        }
        const Table* table = ClassOf(json, *type.Class);
        if (!table || !table->Traits.MakeShared)
            Refuse(type.Class->Name, json, place);
        const std::shared_ptr<void> record = table->Traits.MakeShared();
        ReadRecord(json, *table, record.get(), place);
        owner = {record, static_cast<char*>(record.get()) + *table->OffsetOf(*type.Class)};
    }

    // The class that "type" names when it is one of this base; else the base itself.
    static const Table* ClassOf(const element& json, const Table& base)
    {
        const JsonValue value = JsonAccess::Wrap(json);
        const Table* table = nullptr;
        if (const std::string_view stored = value[kClassKey].AsText(); !stored.empty())
            table = Table::Find(stored);
        else if (base.Traits.ClassFor)
            return base.Traits.ClassFor(value);
        else
            table = Table::Find(value["type"].AsText());
        return table && table->DerivesFrom(base) ? table : &base;
    }

    void ReadList(const element& json, const ValueType& type, void* value, const Place& place)
    {
        simdjson::dom::array list;
        if (json.get(list))
            Refuse("a list", json, place);
        if (_existing == Existing::Replace)
            type.Items->Clear(value);
        type.Items->Reserve(value, list.size());
        if (type.Item == ValueTypeOf<int>()) {
            ReadIntegers(list, *static_cast<std::vector<int>*>(value), place);
            return;
        }
        size_t index = 0;
        for (const element item : list) {
            void* added = type.Items->Add(value, nullptr, nullptr);
            if (!item.is_null())
                Read(item, *type.Item, added, Place{&place, nullptr, index});
            ++index;
        }
    }

    // Long lists of small numbers are the bulk of many records.
    static void ReadIntegers(const simdjson::dom::array& list, std::vector<int>& numbers, const Place& place)
    {
        for (const element item : list) {
            int64_t number = 0;
            const bool plain = !item.get(number) && number == static_cast<int32_t>(number);
            numbers.push_back(static_cast<int>(number));
            if (!plain && !item.is_null())
                ReadInteger(
                    item, *ValueTypeOf<int>(), &numbers.back(), Place{&place, nullptr, numbers.size() - 1});
        }
    }

    void ReadMap(const element& json, const ValueType& type, void* value, const Place& place)
    {
        simdjson::dom::object object;
        if (json.get(object))
            Refuse("an object", json, place);
        if (_existing == Existing::Replace)
            type.Items->Clear(value);
        type.Items->Reserve(value, object.size());
        struct Key {
            const ValueType& type;
            const std::string_view& text;
            bool good;
        };
        for (const auto& [key, item] : object) {
            Key source{*type.Key, key, false};
            void* added = type.Items->Add(value, &source, [](void* context, void* newKey) {
                Key& wanted = *static_cast<Key*>(context);
                wanted.good = ReadText(wanted.type, wanted.text, newKey);
            });
            if (!source.good)
                throw JsonError(fmt::format("{}: \"{}\" is no key here", place.Path(), key));
            if (!item.is_null())
                Read(item, *type.Item, added, Place{&place, &key, 0});
        }
    }

    Existing _existing;
};

}

void ReadJson(const JsonValue& json, const ValueType& type, void* value, Existing existing)
{
    if (json.GetKind() != JsonValue::Kind::Absent)
        Reader(existing).Read(JsonAccess::Unwrap(json), type, value, Place{nullptr, nullptr, 0});
}

void ReadJson(std::string_view text, const ValueType& type, void* value, Existing existing)
{
    const JsonDocument document(text);
    ReadJson(document.Root(), type, value, existing);
}

}
