#pragma once

#include "engine/base/Table.h"

#include <functional>
#include <string>

namespace engine {

// Returns a field that is only written: its text is what `TextOf` returns for the record. Reading, copying
// and comparing pass over it.
//     Describe<VOAction>("VOAction", {ComputedField<VOAction, &VOAction::Type>("type")})
template <class T, auto TextOf>
FieldOf<T> ComputedField(std::string_view key)
{
    static constexpr ValueType::OwnForm kForm{
        .ReadText = [](std::string_view, void*) { return true; },
        .WriteText =
            [](const void* record) {
                return std::string(std::invoke(TextOf, *static_cast<const T*>(record)));
            },
        .ReadJson = nullptr,
        .WriteJson = nullptr,
        .Copy = [](void*, const void*) {},
        .Equal = [](const void*, const void*) { return true; },
    };
    static constexpr ValueType kType{
        .Kind = ValueType::Own, .Size = 0, .Type = &typeid(std::string), .Shape = &kForm};
    // It has no member of its own, so its value is the record itself.
    FieldOf<T> field(key, static_cast<int T::*>(nullptr));
    field.Type = &kType;
    field.Offset = 0;
    return field;
}

}
