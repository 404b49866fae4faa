#pragma once

#include "engine/base/Enum.h"

// An enum whose members are added up: NAMED_FLAGS(PopupFlag, Default = 0, LoadingScreen = 4, ShowDuringMatch
// = 16)
#define NAMED_FLAGS(Name, ...)                                                                               \
    NAMED_ENUM(Name, __VA_ARGS__)                                                                            \
    constexpr Name operator|(Name a, Name b)                                                                 \
    {                                                                                                        \
        return static_cast<Name>(static_cast<int>(a) | static_cast<int>(b));                                 \
    }                                                                                                        \
    constexpr bool HasAny(Name flags, Name of)                                                               \
    {                                                                                                        \
        return (static_cast<int>(flags) & static_cast<int>(of)) != 0;                                        \
    }

namespace core {

// Hands out one bit for each name, in the order in which the names come. The 33rd name throws.
class BitField {
public:
    BitField(std::initializer_list<std::string_view> names = {}) { Add(names); }
    // Takes those members of a NAMED_ENUM whose values are 1, 2, 4 and so on, up to the first gap.
    explicit BitField(const engine::EnumInfo& enumeration);

    void Add(std::initializer_list<std::string_view> names) { GetBits(names); }

    // These register the names that are new.
    int GetBits(std::string_view name);
    int GetBits(std::initializer_list<std::string_view> names);

    int GetAllBits() const;
    std::vector<std::string> GetNames(int flags) const;

private:
    std::vector<std::string> _names; // The index of a name is the number of its bit.
};

}
