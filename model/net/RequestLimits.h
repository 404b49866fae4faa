#pragma once

#include <cstddef>

// What the server takes at once. The game keeps within it.
namespace net {

inline constexpr size_t kLargestRequest = 256 << 10; // bytes
inline constexpr size_t kLongestBatch = 200; // commands
inline constexpr size_t kLongestReport = 8 << 10; // bytes of an error that a game reports

}
