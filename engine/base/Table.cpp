/*
 * Each Table joins one program-wide list as it is constructed, and the first lookup turns that
 * list into indexes by name and type and gives every table the flattened fields of its bases. The
 * other functions take a value as an untyped pointer plus its ValueType: a switch on Kind handles
 * it directly, goes into its items through Walk, or goes into a record through AllFields and the
 * offsets. Nothing checks that pointer and ValueType match, so callers must pair them correctly. A
 * table constructed after the first lookup would be missing from the indexes.
 */
#include "engine/base/Table.h"

#include "engine/base/Text.h"

#include <fmt/format.h>

#include <algorithm>
#include <charconv>
#include <cmath>
#include <cstring>
#include <typeindex>
#include <unordered_map>

namespace engine {

// All tables of the program, complete before main starts and checked at the first question.
class Registry {
public:
    // The list is a function static because tables in different source files are constructed in no
    // fixed order, and the first one must already find a list to join.
    static std::vector<const Table*>& Tables()
    {
        static std::vector<const Table*> tables;
        return tables;
    }

    static const Registry& Get()
    {
        static const Registry registry;
        return registry;
    }

    std::unordered_map<std::string_view, const Table*> byName;
    std::unordered_map<std::type_index, const Table*> byType;

private:
    // The tables are indexed first, then their fields are flattened and checked. Nothing called
    // from here may use Get, Find or AllFields, since that would enter the initialization of the
    // same static again.
    Registry()
    {
        for (const Table* table : Tables()) {
            if (!byName.emplace(table->Name, table).second)
                throw Error(fmt::format("two classes are called {}", table->Name));
            byType.emplace(*table->Traits.Type, table);
        }
        for (const Table* table : Tables()) {
            Collect(*table, 0, table->_allFields);
            for (const Field& field : table->Fields)
                Check(*table, field, *field.Type);
        }
    }

    // Visits the bases depth first, so their fields come before the class's own, and adds up
    // offsets on the way down. A field at 8 in a base that lies at 16 ends up at 24.
    static void Collect(const Table& table, uint32_t offset, std::vector<Field>& fields)
    {
        for (const Table::Base& base : table.Bases)
            Collect(*base.Class, offset + base.Offset, fields);
        for (Field field : table.Fields) {
            field.Offset += offset;
            fields.push_back(field);
        }
    }

    // A class without a table of its own silently shows that of its base.
    static void Check(const Table& table, const Field& field, const ValueType& type)
    {
        if (type.Item)
            Check(table, field, *type.Item);
        // The Type of a Ref is that of the pointer itself, so its Target is compared instead. Name
        // lookup also finds an inherited kTable, which is how Class can be the base's table while
        // the type is the derived class.
        const std::type_info* target = type.Kind == ValueType::Ref ? type.Target : type.Type;
        if (type.Class && *type.Class->Traits.Type != *target)
            throw Error(fmt::format("{}.{}: its class has no kTable of its own", table.Name, field.Key));
    }
};

Table::Table(const char* name, const ClassTraits& traits, std::initializer_list<Base> bases,
    std::span<const Field> fields, std::span<const Operation> operations)
    : Name(name)
    , Traits(traits)
    , Bases(bases)
    , Fields(fields.begin(), fields.end())
    , Operations(operations.begin(), operations.end())
{
    // The address is kept for good, so a table must be constructed where it will stay. Describe
    // may return one by value because the language builds that result directly in the variable it
    // initialises.
    Registry::Tables().push_back(this);
}

const Table* Table::Find(std::string_view name)
{
    const auto& tables = Registry::Get().byName;
    const auto found = tables.find(name);
    return found == tables.end() ? nullptr : found->second;
}

const Table* Table::Find(const std::type_info& type)
{
    const auto& tables = Registry::Get().byType;
    const auto found = tables.find(type);
    return found == tables.end() ? nullptr : found->second;
}

std::vector<const Table*> Table::All()
{
    Registry::Get();
    return Registry::Tables();
}

// Offsets add up along the path: a base at 8 within a base at 16 gives 24. If two paths lead to
// the base, the first in the order of Bases counts.
std::optional<uint32_t> Table::OffsetOf(const Table& base) const
{
    if (this == &base)
        return 0;
    for (const Base& own : Bases) {
        if (const std::optional<uint32_t> offset = own.Class->OffsetOf(base))
            return own.Offset + *offset;
    }
    return std::nullopt;
}

const std::vector<Field>& Table::AllFields() const
{
    Registry::Get();
    return _allFields;
}

const Field* Table::FindField(std::string_view key) const
{
    // Two passes let an exact key win even when a key that differs only in case stands earlier.
    const std::vector<Field>& fields = AllFields();
    for (const Field& field : fields) {
        if (field.Key == key)
            return &field;
    }
    for (const Field& field : fields) {
        if (EqualsIgnoringCase(field.Key, key))
            return &field;
    }
    return nullptr;
}

// The record is made at the first request on a thread and kept until that thread ends, so the
// pointer must not be used beyond the thread's life.
const void* Table::Fresh() const
{
    thread_local std::unordered_map<const Table*, std::shared_ptr<void>> records;
    std::shared_ptr<void>& record = records[this];
    if (!record) {
        if (!Traits.MakeShared)
            throw Error(fmt::format("{} cannot be made on its own", Name));
        record = Traits.MakeShared();
    }
    return record.get();
}

namespace {

using Owner = std::shared_ptr<void>; // what every Ref consists of

template <class T>
T& As(void* value)
{
    return *static_cast<T*>(value);
}

template <class T>
const T& As(const void* value)
{
    return *static_cast<const T*>(value);
}

const void* At(const void* record, const Field& field)
{
    return static_cast<const char*>(record) + field.Offset;
}
void* At(void* record, const Field& field) { return static_cast<char*>(record) + field.Offset; }

// Widens a stored number of up to 8 bytes. Shifting up and back spreads the sign bit: a one-byte
// -1 is first read as 255 and, with 56 unused bits, becomes -1. Enums are sign-extended too; only
// Unsigned is not.
int64_t Integer(const ValueType& type, const void* value)
{
    int64_t number = 0;
    std::memcpy(&number, value, type.Size); // little-endian
    const int unused = 64 - 8 * static_cast<int>(type.Size);
    return type.Kind == ValueType::Unsigned ? number : number << unused >> unused;
}

template <class N>
bool ReadNumber(std::string_view text, void* value, uint32_t size)
{
    N number{};
    const auto [end, error] = std::from_chars(text.data(), text.data() + text.size(), number);
    if (error != std::errc() || end != text.data() + text.size())
        return false;
    if constexpr (std::is_integral_v<N>) {
        // The range test drops the bits that do not fit and looks whether the number survives. 300
        // comes back from one unsigned byte as 44, and 200 from a signed one as -56, so both are
        // refused.
        N back = number;
        const int unused = 64 - 8 * static_cast<int>(size);
        back = back << unused >> unused;
        if (back != number)
            return false;
    } else if (!std::isfinite(number)) {
        // from_chars also understands "inf" and "nan"; neither is accepted.
        return false;
    }
    std::memcpy(value, &number, size);
    return true;
}

}

void CopyValue(const ValueType& type, void* to, const void* from)
{
    switch (type.Kind) {
    case ValueType::Bool:
    case ValueType::Integer:
    case ValueType::Unsigned:
    case ValueType::Real:
    case ValueType::Enum:
    case ValueType::Handle:
        std::memcpy(to, from, type.Size);
        return;
    case ValueType::Text:
        As<std::string>(to) = As<std::string>(from);
        return;
    case ValueType::Json:
        As<JsonText>(to) = As<JsonText>(from);
        return;
    case ValueType::Ref:
        As<Owner>(to) = As<Owner>(from);
        return;
    case ValueType::Record:
        CopyFields(*type.Class, to, from);
        return;
    case ValueType::Own:
        type.Shape->Copy(to, from);
        return;
    case ValueType::List:
    case ValueType::Optional:
    case ValueType::Map:
        // Copying a container onto itself must stop here, as Clear would destroy the items before
        // they are read.
        if (to == from)
            return;
        type.Items->Clear(to);
        type.Items->Reserve(to, type.Items->Count(from));
        Walk(type, from, [&](const void* key, const void* item) {
            // The callback is a plain function pointer and cannot capture, so the key and its type
            // travel through the context. Lists and optionals pass a null key but never call it.
            struct Source {
                const ValueType* type;
                const void* key;
            } source{type.Key, key};
            void* added = type.Items->Add(to, &source, [](void* context, void* newKey) {
                const auto& [keyType, oldKey] = As<Source>(context);
                CopyValue(*keyType, newKey, oldKey);
            });
            CopyValue(*type.Item, added, item);
        });
        return;
    }
}

void CopyFields(const Table& table, void* to, const void* from)
{
    for (const Field& field : table.AllFields())
        CopyValue(*field.Type, At(to, field), At(from, field));
}

bool EqualValues(const ValueType& type, const void* a, const void* b)
{
    switch (type.Kind) {
    case ValueType::Bool:
    case ValueType::Integer:
    case ValueType::Unsigned:
    case ValueType::Enum:
        return std::memcmp(a, b, type.Size) == 0;
    case ValueType::Real:
        // Compared as numbers, not as bytes: 0.0 equals -0.0, and NaN differs even from itself.
        return type.Size == sizeof(float) ? As<float>(a) == As<float>(b) : As<double>(a) == As<double>(b);
    case ValueType::Handle:
        return As<HandleBase>(a).GetLiving() == As<HandleBase>(b).GetLiving();
    case ValueType::Text:
        return As<std::string>(a) == As<std::string>(b);
    case ValueType::Json:
        return As<JsonText>(a) == As<JsonText>(b);
    case ValueType::Record:
        return EqualFields(*type.Class, a, b);
    case ValueType::Own:
        return type.Shape->Equal(a, b);
    // The same target is equal without a look inside, and a filled Ref never equals an empty one.
    // Two records whose real classes differ or have no table count as different.
    case ValueType::Ref: {
        if (As<Owner>(a) == As<Owner>(b))
            return true;
        if (!As<Owner>(a) || !As<Owner>(b))
            return false;
        const WholeRecord first = WholeOf(type, a);
        const WholeRecord second = WholeOf(type, b);
        return first.Class && first.Class == second.Class
            && EqualFields(*first.Class, first.Object, second.Object);
    }
    case ValueType::List:
    case ValueType::Optional:
    case ValueType::Map: {
        if (type.Items->Count(a) != type.Items->Count(b))
            return false;
        // Two walks cannot run in step, so the items of b are listed first; equal counts keep
        // `next` within that list. Items are paired by position, so their order is part of the
        // comparison.
        std::vector<std::pair<const void*, const void*>> others;
        Walk(type, b, [&](const void* key, const void* item) { others.emplace_back(key, item); });
        size_t next = 0;
        bool equal = true;
        Walk(type, a, [&](const void* key, const void* item) {
            const auto [otherKey, other] = others[next++];
            equal = equal && (!key || EqualValues(*type.Key, key, otherKey))
                && EqualValues(*type.Item, item, other);
        });
        return equal;
    }
    }
    return false;
}

bool EqualFields(const Table& table, const void* a, const void* b)
{
    return std::ranges::all_of(table.AllFields(),
        [&](const Field& field) { return EqualValues(*field.Type, At(a, field), At(b, field)); });
}

bool ReadText(const ValueType& type, std::string_view text, void* value)
{
    switch (type.Kind) {
    case ValueType::Bool:
        As<bool>(value) = text == "true";
        return text == "true" || text == "false";
    case ValueType::Integer:
        return ReadNumber<int64_t>(text, value, type.Size);
    case ValueType::Unsigned:
        return ReadNumber<uint64_t>(text, value, type.Size);
    case ValueType::Real:
        return type.Size == sizeof(float) ? ReadNumber<float>(text, value, 4)
                                          : ReadNumber<double>(text, value, 8);
    case ValueType::Text:
        As<std::string>(value) = text;
        return true;
    case ValueType::Json:
        As<JsonText>(value).Text = text;
        return true;
    // The names are combined by bitwise or, so names for 1 and 4 give 5. Nothing is written until
    // all of them are found.
    case ValueType::Enum: {
        int64_t all = 0;
        for (const std::string_view name : Split(text, '|')) {
            const std::optional<int64_t> one = type.Names().Find(Trim(name));
            if (!one)
                return false;
            all |= *one;
        }
        std::memcpy(value, &all, type.Size);
        return true;
    }
    case ValueType::Own:
        return type.Shape->ReadText && type.Shape->ReadText(text, value);
    case ValueType::Optional:
        // An empty text succeeds and leaves the optional empty, so an optional string cannot be
        // read as present but empty. When the item refuses the text, the optional stays filled all
        // the same.
        type.Items->Clear(value);
        return text.empty() || ReadText(*type.Item, text, type.Items->Add(value, nullptr, nullptr));
    case ValueType::Record:
    case ValueType::List:
    case ValueType::Map:
    case ValueType::Ref:
    case ValueType::Handle:
        return false;
    }
    return false;
}

std::string WriteText(const ValueType& type, const void* value)
{
    switch (type.Kind) {
    case ValueType::Bool:
        return As<bool>(value) ? "true" : "false";
    case ValueType::Integer:
        return std::to_string(Integer(type, value));
    case ValueType::Unsigned:
        return std::to_string(static_cast<uint64_t>(Integer(type, value)));
    case ValueType::Real:
        // fmt writes the shortest digits that read back as the same number, so a float must not be
        // widened first: 0.1f would come out as 0.10000000149011612.
        return type.Size == sizeof(float) ? fmt::format("{}", As<float>(value))
                                          : fmt::format("{}", As<double>(value));
    case ValueType::Text:
        return As<std::string>(value);
    case ValueType::Json:
        return As<JsonText>(value).Text;
    case ValueType::Enum:
        return type.Names().NameOf(Integer(type, value));
    case ValueType::Own:
        return type.Shape->WriteText ? type.Shape->WriteText(value) : std::string();
    case ValueType::Record:
    case ValueType::List:
    case ValueType::Optional:
    case ValueType::Map:
    case ValueType::Ref:
    case ValueType::Handle:
        return {};
    }
    return {};
}

WholeRecord WholeOf(const ValueType& ref, const void* value)
{
    void* part = As<Owner>(value).get();
    const std::type_info& type = ref.ClassOf(part);
    const Table* table = type == *ref.Target ? ref.Class : Table::Find(type);
    if (!table || table == ref.Class)
        return {part, table};
    // The Ref points at its base part, so the whole object starts that much lower: 16 bytes before
    // the part when the base lies at 16. If the tables show no path to the Ref's class, the start
    // is unknown and Class stays null.
    const std::optional<uint32_t> offset = ref.Class ? table->OffsetOf(*ref.Class) : std::nullopt;
    return offset ? WholeRecord{static_cast<char*>(part) - *offset, table} : WholeRecord{part, nullptr};
}

namespace {

using Copies = std::unordered_map<const void*, Owner>;

// `copies` leads from the start of an original record to its copy. Whole objects are the keys, so
// Refs to different base parts of one record end up sharing one copy.
void Clone(const ValueType& type, void* value, Copies& copies);

void CloneFields(const Table& table, void* record, Copies& copies)
{
    for (const Field& field : table.AllFields())
        Clone(*field.Type, At(record, field), copies);
}

void Clone(const ValueType& type, void* value, Copies& copies)
{
    switch (type.Kind) {
    case ValueType::Record:
        CloneFields(*type.Class, value, copies);
        return;
    case ValueType::List:
    case ValueType::Optional:
    case ValueType::Map:
        Walk(type, value,
            [&](const void*, const void* item) { Clone(*type.Item, const_cast<void*>(item), copies); });
        return;
    case ValueType::Ref: {
        Owner& owner = As<Owner>(value);
        if (!owner)
            return;
        const WholeRecord whole = WholeOf(type, value);
        if (!whole.Class || !whole.Class->Traits.MakeShared)
            throw Error(
                fmt::format("a {} cannot be copied", whole.Class ? whole.Class->Name : type.Target->name()));
        Owner& copy = copies[whole.Object];
        const ptrdiff_t part = static_cast<char*>(owner.get()) - static_cast<char*>(whole.Object);
        if (!copy) {
            copy = whole.Class->Traits.MakeShared();
            const Owner kept = copy; // the map may grow while the fields are copied
            // This comes before `owner` changes, since `owner` may be the last to hold the
            // original. The Refs in the copy still lead to the original targets until CloneFields
            // replaces them.
            CopyFields(*whole.Class, kept.get(), whole.Object);
            // The new pointer leads to the same part as before but keeps the whole copy alive.
            owner = Owner(kept, static_cast<char*>(kept.get()) + part);
            // The copy is already in the map, so a record that refers back to itself finds it
            // there and the recursion ends.
            CloneFields(*whole.Class, kept.get(), copies);
            return;
        }
        owner = Owner(copy, static_cast<char*>(copy.get()) + part);
        return;
    }
    // These kinds stay as they are: a Handle keeps its target, and nothing inside an Own value is
    // followed.
    case ValueType::Bool:
    case ValueType::Integer:
    case ValueType::Unsigned:
    case ValueType::Real:
    case ValueType::Text:
    case ValueType::Enum:
    case ValueType::Handle:
    case ValueType::Json:
    case ValueType::Own:
        return;
    }
}

}

// The map lasts for one call, so two calls on the same value give separate copies.
void CloneTree(const ValueType& type, void* value)
{
    Copies copies;
    Clone(type, value, copies);
}

}
