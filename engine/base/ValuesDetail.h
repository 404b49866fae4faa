/*
 * Templates turn a C++ type into a constant ValueType at compile time. ValueTypeOf picks a TypeOf
 * specialization for strings, containers, Refs and Handles, and anything else goes through
 * Describe, which sorts it by its traits. The constants point to one another for items and keys,
 * so nested types form chains, and to small access tables whose captureless lambdas cast the
 * untyped pointer back to the real type. Those casts are unchecked and rely on the pointer coming
 * with its own constant.
 */
#pragma once

// How the constants of Values.h are made. Nothing here needs reading in order to use them.
namespace engine::detail {

using Container = ValueType::Container;

// A kTable inherited from a base satisfies this too; the registry finds such classes when it
// checks the fields at run time.
template <class T>
concept HasTable = requires
{
    {
        T::kTable
        } -> std::convertible_to<const Table&>;
};

// Form is only declared in general, so sizeof works just for specialised types. The specialisation
// must be visible before the type is first used in a table.
template <class T>
concept HasForm = requires
{
    sizeof(Form<T>);
};

template <class T>
concept HasTextForm = requires(std::string_view text, T& value)
{
    Form<T>::Read(text, value);
};

template <class T>
concept HasJsonForm = requires(const JsonValue& json, T& value)
{
    Form<T>::Read(json, value);
};

template <class T>
constexpr const Table* TableOf()
{
    if constexpr (HasTable<T>)
        return &T::kTable;
    else
        return nullptr;
}

template <class T>
struct OwnFormOf {
    static constexpr ValueType::OwnForm Make()
    {
        // All pointers start as null, and each kind of Form fills its own pair. A Form for JSON
        // alone thus leaves ReadText null, which callers test.
        ValueType::OwnForm form{};
        if constexpr (HasTextForm<T>) {
            form.ReadText = [](std::string_view text, void* value) {
                return Form<T>::Read(text, *static_cast<T*>(value));
            };
            form.WriteText = [](const void* value) { return Form<T>::Write(*static_cast<const T*>(value)); };
        }
        if constexpr (HasJsonForm<T>) {
            form.ReadJson = [](const JsonValue& json, void* value) {
                return Form<T>::Read(json, *static_cast<T*>(value));
            };
            form.WriteJson = [](JsonWriter& json, const void* value) {
                Form<T>::Write(json, *static_cast<const T*>(value));
            };
        }
        form.Copy = [](void* to, const void* from) { *static_cast<T*>(to) = *static_cast<const T*>(from); };
        form.Equal = [](const void* a, const void* b) {
            return *static_cast<const T*>(a) == *static_cast<const T*>(b);
        };
        return form;
    }
    static constexpr ValueType::OwnForm kForm = Make();
};

template <class T>
constexpr ValueType Simple(ValueType::ValueKind kind)
{
    return {kind, sizeof(T), &typeid(T)};
}

// The order of the cases matters. A Form comes first, so it overrides the built-in treatment of an
// enum or a class with a table, and bool comes before the integers because it counts as integral
// as well.
template <class T>
constexpr ValueType Describe()
{
    if constexpr (HasForm<T>) {
        ValueType type = Simple<T>(ValueType::Own);
        type.Shape = &OwnFormOf<T>::kForm;
        return type;
    } else if constexpr (std::same_as<T, bool>) {
        return Simple<T>(ValueType::Bool);
    } else if constexpr (std::is_enum_v<T>) {
        ValueType type = Simple<T>(ValueType::Enum);
        // The value T{} only selects the overload of EnumInfoOf; the call itself waits until the
        // names are asked for.
        type.Names = []() -> const EnumInfo& { return EnumInfoOf(T{}); };
        return type;
    } else if constexpr (std::is_integral_v<T>) {
        return Simple<T>(std::is_signed_v<T> ? ValueType::Integer : ValueType::Unsigned);
    } else if constexpr (std::is_floating_point_v<T>) {
        return Simple<T>(ValueType::Real);
    } else {
        static_assert(HasTable<T>, "this type has neither a kTable nor a Form");
        ValueType type = Simple<T>(ValueType::Record);
        type.Class = TableOf<T>();
        return type;
    }
}

template <class C>
void Reserve(C& container, size_t count)
{
    // Only what starts empty: exact steps would make a list that grows often slow.
    if constexpr (requires { container.reserve(count); }) {
        if (container.empty())
            container.reserve(count);
    }
}

template <class C>
struct ListAccess {
    using T = typename C::value_type;
    static_assert(!std::same_as<T, bool>, "a list of flags cannot be a field: its items have no address");
    // The functions stand in the order of the members of Container: Count, Clear, Reserve, Add,
    // Walk. The address that Add returns holds only until the next Add, since a growing vector
    // moves its items.
    static constexpr Container kAccess{
        [](const void* list) { return static_cast<const C*>(list)->size(); },
        [](void* list) { static_cast<C*>(list)->clear(); },
        [](void* list, size_t count) { Reserve(*static_cast<C*>(list), count); },
        [](void* list, void*, Container::FillKey) -> void* { return &static_cast<C*>(list)->emplace_back(); },
        [](const void* list, void* context, Container::Visit visit) {
            for (const T& item : *static_cast<const C*>(list))
                visit(context, nullptr, &item);
        },
    };
};

template <class C>
struct MapAccess {
    using K = typename C::key_type;
    static constexpr Container kAccess{
        [](const void* map) { return static_cast<const C*>(map)->size(); },
        [](void* map) { static_cast<C*>(map)->clear(); },
        [](void* map, size_t count) { Reserve(*static_cast<C*>(map), count); },
        [](void* map, void* context, Container::FillKey fill) -> void* {
            // Keys inside a map cannot be changed, so the key is completed first and inserted
            // afterwards. `fill` must not be null here, unlike for lists. In a std::map, a key
            // that is already present yields its existing item, so the caller overwrites that.
            K key{};
            fill(context, &key);
            return &(*static_cast<C*>(map))[key];
        },
        [](const void* map, void* context, Container::Visit visit) {
            for (const auto& [key, item] : *static_cast<const C*>(map))
                visit(context, &key, &item);
        },
    };
};

template <class T>
struct OptionalAccess {
    using C = std::optional<T>;
    // An optional acts as a list of at most one item: Add replaces a value that is already there,
    // and Reserve has nothing to do.
    static constexpr Container kAccess{
        [](const void* value) { return static_cast<const C*>(value)->has_value() ? size_t{1} : size_t{0}; },
        [](void* value) { static_cast<C*>(value)->reset(); },
        [](void*, size_t) {},
        [](void* value, void*, Container::FillKey) -> void* { return &static_cast<C*>(value)->emplace(); },
        [](const void* value, void* context, Container::Visit visit) {
            // The condition tests whether a value is present, not the value itself, so an optional
            // that holds false is still visited.
            if (const C& item = *static_cast<const C*>(value))
                visit(context, nullptr, &*item);
        },
    };
};

}

namespace engine {

template <class T>
struct TypeOf {
    static constexpr ValueType kType = detail::Describe<T>();
};

template <>
struct TypeOf<std::string> {
    static constexpr ValueType kType = detail::Simple<std::string>(ValueType::Text);
};

template <>
struct TypeOf<JsonText> {
    static constexpr ValueType kType = detail::Simple<JsonText>(ValueType::Json);
};

template <class T>
struct TypeOf<std::vector<T>> {
    // Item is the constant of the element type, so a vector of vectors of int leads through two
    // lists down to an Integer.
    static constexpr ValueType kType{.Kind = ValueType::List,
        .Size = sizeof(std::vector<T>),
        .Type = &typeid(std::vector<T>),
        .Item = ValueTypeOf<T>(),
        .Items = &detail::ListAccess<std::vector<T>>::kAccess};
};

template <class T>
struct TypeOf<std::optional<T>> {
    static constexpr ValueType kType{.Kind = ValueType::Optional,
        .Size = sizeof(std::optional<T>),
        .Type = &typeid(std::optional<T>),
        .Item = ValueTypeOf<T>(),
        .Items = &detail::OptionalAccess<T>::kAccess};
};

template <class K, class T>
struct TypeOf<std::map<K, T>> {
    // This matches only maps with the default comparison and allocator.
    static constexpr ValueType kType{.Kind = ValueType::Map,
        .Size = sizeof(std::map<K, T>),
        .Type = &typeid(std::map<K, T>),
        .Item = ValueTypeOf<T>(),
        .Key = ValueTypeOf<K>(),
        .Items = &detail::MapAccess<std::map<K, T>>::kAccess};
};

template <class K, class T>
struct TypeOf<OrderedMap<K, T>> {
    static constexpr ValueType kType{.Kind = ValueType::Map,
        .Size = sizeof(OrderedMap<K, T>),
        .Type = &typeid(OrderedMap<K, T>),
        .Item = ValueTypeOf<T>(),
        .Key = ValueTypeOf<K>(),
        .Items = &detail::MapAccess<OrderedMap<K, T>>::kAccess};
};

template <class T>
struct TypeOf<Ref<T>> {
    // For a polymorphic T, typeid looks at the object and gives its real class, so the pointer
    // must not be null. For other classes it gives T itself, and a derived object goes unnoticed.
    static const std::type_info& ClassOf(const void* object)
    {
        return typeid(*static_cast<const T*>(object));
    }

    // Class may be null here, unlike for a record: a Ref to a class without a table still
    // compiles.
    static constexpr ValueType kType{.Kind = ValueType::Ref,
        .Size = sizeof(Ref<T>),
        .Type = &typeid(Ref<T>),
        .Class = detail::TableOf<T>(),
        .Target = &typeid(T),
        .ClassOf = &ClassOf};
};

template <class T>
struct TypeOf<Handle<T>> {
    static bool Bind(void* handle, Living* target)
    {
        // A target of the wrong class gives a null `part`, so the handle is overwritten even when
        // the answer is false. A null target is a valid way to empty the handle and returns true.
        T* part = dynamic_cast<T*>(target);
        *static_cast<Handle<T>*>(handle) = Handle<T>(part);
        return part || !target;
    }

    static constexpr ValueType kType{.Kind = ValueType::Handle,
        .Size = sizeof(Handle<T>),
        .Type = &typeid(Handle<T>),
        .Target = &typeid(T),
        .Bind = &Bind};
};

}
