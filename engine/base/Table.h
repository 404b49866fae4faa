#pragma once

#include "engine/base/Values.h"

#include <bit>
#include <cstddef>
#include <initializer_list>
#include <memory>
#include <optional>
#include <span>
#include <string_view>
#include <vector>

namespace engine {

struct Field {
    std::string_view Key;
    const ValueType* Type;
    uint32_t Offset;
};

// A member function of no or one argument that prefabs, animations and requests call by name.
struct Operation {
    const char* Name;
    const ValueType* Argument; // null: takes none
    void (Living::*Function)();
    void (*Call)(const Operation&, void* object, const void* argument);
};

template <class T>
struct FieldOf;
template <class T>
struct OperationOf;

// A table holds the name, the fields and the operations of one class. Each class has one as its static member
// `kTable`, which also registers the class under its name. Tables live for the whole run and any thread may
// read them. Write one with Describe, below.
class Table {
public:
    struct Base {
        const Table* Class;
        uint32_t Offset; // of the base part
    };

    // How the compiler sees the class.
    struct ClassTraits {
        const std::type_info* Type;
        uint32_t Size;
        std::shared_ptr<void> (*MakeShared)() = nullptr; // null for abstract and for Living classes
        Living* (*MakeLiving)() = nullptr; // null unless the class is Living and not abstract
        const Table* (*ClassFor)(
            const JsonValue&) = nullptr; // Chooses the class of a record that is read as this base.
        uint32_t Callbacks = 0; // the callbacks that a component overrides
    };

    Table(const char* name, const ClassTraits& traits, std::initializer_list<Base> bases,
        std::span<const Field> fields, std::span<const Operation> operations);
    Table(const Table&) = delete;

    const char* const Name;
    const ClassTraits Traits;
    const std::vector<Base> Bases;
    const std::vector<Field> Fields; // Those of the bases are not among these two.
    const std::vector<Operation> Operations;

    // These return null when no class has this name or type.
    static const Table* Find(std::string_view name);
    static const Table* Find(const std::type_info& type);
    static std::vector<const Table*> All();

    // Returns the offset of the base within an object of this class, or nothing when it is no base.
    std::optional<uint32_t> OffsetOf(const Table& base) const;
    bool DerivesFrom(const Table& base) const { return OffsetOf(base).has_value(); }

    // Returns the fields of the bases and then its own, in the order of declaration. Offsets count from the
    // start of this class.
    const std::vector<Field>& AllFields() const;
    // Returns the field with exactly this key, else one whose key differs only in case, else null.
    const Field* FindField(std::string_view key) const;

    // Returns a record of this class with its initial values. Nobody may change it.
    const void* Fresh() const;

private:
    friend class Registry;
    mutable std::vector<Field> _allFields;
};

template <class T>
struct FieldOf : Field {
    template <class M, class C>
    FieldOf(std::string_view key, M C::*member)
        : Field{key, ValueTypeOf<M>(),
            static_cast<uint32_t>(std::bit_cast<ptrdiff_t>(static_cast<M T::*>(member)))}
    {
    }
};

template <class T>
struct OperationOf : Operation {
    template <class R, class C>
    OperationOf(const char* name, R (C::*function)())
        : Operation{name, nullptr, std::bit_cast<void (Living::*)()>(static_cast<R (T::*)()>(function)),
            [](const Operation& self, void* object, const void*) {
                (static_cast<T*>(object)->*std::bit_cast<R (T::*)()>(self.Function))();
            }}
    {
    }

    template <class R, class C, class A>
    OperationOf(const char* name, R (C::*function)(A))
        : Operation{name, ValueTypeOf<A>(),
            std::bit_cast<void (Living::*)()>(static_cast<R (T::*)(A)>(function)),
            [](const Operation& self, void* object, const void* argument) {
                (static_cast<T*>(object)->*std::bit_cast<R (T::*)(A)>(self.Function))(
                    *static_cast<const std::remove_cvref_t<A>*>(argument));
            }}
    {
    }
};

namespace detail {

template <class T>
Table::ClassTraits TraitsOf()
{
    Table::ClassTraits traits{&typeid(T), sizeof(T)};
    if constexpr (requires { T::template CallbacksOf<T>(); })
        traits.Callbacks = T::template CallbacksOf<T>();
    if constexpr (requires(const JsonValue& json) { T::ClassFor(json); })
        traits.ClassFor = &T::ClassFor;
    if constexpr (std::is_default_constructible_v<T> && std::is_base_of_v<Living, T>)
        traits.MakeLiving = []() -> Living* { return new T(); };
    else if constexpr (std::is_default_constructible_v<T>)
        traits.MakeShared = []() -> std::shared_ptr<void> { return std::make_shared<T>(); };
    return traits;
}

template <class T, class B>
Table::Base BaseOf()
{
    T* const object = reinterpret_cast<T*>(0x10000);
    return {&B::kTable,
        static_cast<uint32_t>(
            reinterpret_cast<char*>(static_cast<B*>(object)) - reinterpret_cast<char*>(object))};
}

}

// const engine::Table VOPlayer::kTable = engine::Describe<VOPlayer>("VOPlayer", {{"name", &VOPlayer::Name}});
// Bases with tables of their own follow the class: Describe<TrophyWindow, ui::Window>(...).
template <class T, class... Bases>
Table Describe(const char* name, std::initializer_list<FieldOf<T>> fields = {},
    std::initializer_list<OperationOf<T>> operations = {})
{
    static_assert(sizeof(FieldOf<T>) == sizeof(Field) && sizeof(OperationOf<T>) == sizeof(Operation));
    return Table(name, detail::TraitsOf<T>(), {detail::BaseOf<T, Bases>()...},
        {static_cast<const Field*>(fields.begin()), fields.size()},
        {static_cast<const Operation*>(operations.begin()), operations.size()});
}

// These work on any value through its type. Copies share the targets of Refs and Handles; comparing looks at
// the fields of the records behind Refs.
void CopyValue(const ValueType& type, void* to, const void* from);
bool EqualValues(const ValueType& type, const void* a, const void* b);
// These two work on all fields of a record, those of its bases included. Other members are left alone.
void CopyFields(const Table& table, void* to, const void* from);
bool EqualFields(const Table& table, const void* a, const void* b);

// These read and write one value as text, as prefabs and the keys of maps have it: numbers, flags, names of
// an enum ("A|B" for several), texts and types with a Form. ReadText returns false when the text is no such
// value.
bool ReadText(const ValueType& type, std::string_view text, void* value);
std::string WriteText(const ValueType& type, const void* value);

// The record behind a filled Ref, seen as its most derived class. `Class` is null when that has no table.
struct WholeRecord {
    void* Object;
    const Table* Class;
};
WholeRecord WholeOf(const ValueType& ref, const void* value);

// Replaces all records below the value with copies. Records that were shared within it are shared within the
// copy.
void CloneTree(const ValueType& type, void* value);
template <class T>
T DeepClone(T value)
{
    CloneTree(*ValueTypeOf<T>(), &value);
    return value;
}

}
