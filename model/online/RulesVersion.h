#pragma once

#include <string_view>

namespace online {

// Two games play the same match from the same plans only when this is equal. The first half is the hash with
// which the golden match ends, and a test compares it. Raise the second half by hand whenever CheckActions
// changes what it allows.
inline constexpr std::string_view kRulesVersion = "bba556f9272fb176-1";

}
