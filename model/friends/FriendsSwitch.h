#pragma once

#include <atomic>

namespace friends {

// Whether the program was started with --friends. It holds for the game and for the server inside it, and
// `main` sets it before either exists.
inline std::atomic<bool> IsSwitchedOn = false;

}
