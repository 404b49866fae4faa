#pragma once

#include "engine/base/Enum.h"
#include "engine/base/Handle.h"
#include "engine/base/OrderedMap.h"
#include "engine/base/Ref.h"

#include <concepts>
#include <cstdint>
#include <map>
#include <optional>
#include <string>
#include <string_view>
#include <type_traits>
#include <typeinfo>
#include <vector>

// The compiler makes one constant for each C++ type that a table mentions. Reading, writing, copying and
// comparing are ordinary functions over these constants.
namespace engine {

class JsonValue;
class JsonWriter;
class Table;

// A member of free form, kept as the JSON text it came as and read when its class is known.
struct JsonText {
    std::string Text; // It is empty when the member was absent.
    bool operator==(const JsonText&) const = default;
};

// How a type of its own looks outside. Specialise it with
//     static bool Read(std::string_view, T&);  static std::string Write(const T&);      for prefabs and JSON,
//     or static bool Read(const JsonValue&, T&);  static void Write(JsonWriter&, const T&);  for JSON alone.
// `Read` returns false for a text that is none; T needs ==.
template <class T>
struct Form;

struct ValueType {
    enum ValueKind : uint8_t {
        Bool,
        Integer,
        Unsigned,
        Real,
        Text,
        Enum,
        Record,
        List,
        Optional,
        Map,
        Ref,
        Handle,
        Json,
        Own
    };

    // Lists, optional values and maps in one shape.
    struct Container {
        using FillKey = void (*)(void* context, void* key);
        using Visit = void (*)(void* context, const void* key, const void* item);

        size_t (*Count)(const void* container);
        void (*Clear)(void* container);
        void (*Reserve)(void* container, size_t count); // room for so many more
        // Adds an item and returns it. In a map `fill` writes its key; lists ignore `fill`.
        void* (*Add)(void* container, void* context, FillKey fill);
        void (*Walk)(const void* container, void* context, Visit visit);
    };

    struct OwnForm {
        bool (*ReadText)(std::string_view text, void* value); // null: JSON alone
        std::string (*WriteText)(const void* value);
        bool (*ReadJson)(const JsonValue& json, void* value); // null: as text
        void (*WriteJson)(JsonWriter& json, const void* value);
        void (*Copy)(void* to, const void* from);
        bool (*Equal)(const void* a, const void* b);
    };

    ValueKind Kind;
    uint32_t Size;
    const std::type_info* Type;
    const ValueType* Item = nullptr; // of a list, optional or map
    const ValueType* Key = nullptr; // of a map
    const Table* Class = nullptr; // of a record or Ref; null without one
    const std::type_info* Target = nullptr; // of a Ref or Handle
    const engine::EnumInfo& (*Names)() = nullptr; // of an enum
    const Container* Items = nullptr; // of a list, optional or map
    const OwnForm* Shape = nullptr; // of a type with a Form
    const std::type_info& (*ClassOf)(
        const void* object) = nullptr; // Returns the real class of a Ref's target.
    bool (*Bind)(void* handle, Living* target) = nullptr; // of a Handle: false when the class does not fit
};

// Calls visit(key, item) for each item. Only maps have keys; otherwise the key is null.
template <class F>
void Walk(const ValueType& type, const void* container, F&& visit)
{
    type.Items->Walk(container, &visit, [](void* context, const void* key, const void* item) {
        (*static_cast<std::remove_reference_t<F>*>(context))(key, item);
    });
}

template <class T>
struct TypeOf;

template <class T>
constexpr const ValueType* ValueTypeOf()
{
    return &TypeOf<std::remove_cvref_t<T>>::kType;
}

}

#include "engine/base/ValuesDetail.h"
