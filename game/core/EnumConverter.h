#pragma once

#include "engine/base/Enum.h"

#include <cstdint>
#include <string_view>

namespace core {

// The value that a text names, in any letter case; several are joined by commas. Whatever names none is
// logged and becomes 0, so that one unexpected word of the server does not cost a whole record.
int64_t ConvertEnum(const engine::EnumInfo& info, std::string_view text);

template <class E>
class EnumConverter {
public:
    static E Convert(std::string_view text) { return static_cast<E>(ConvertEnum(EnumInfoOf(E{}), text)); }
};

}
