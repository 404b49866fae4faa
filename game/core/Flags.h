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
