#pragma once

#include <functional>

namespace core {
class EpochTime;
}

namespace app {

struct GetUserResponse;

// Past: something has happened then. Future: something ends or becomes due then.
enum class Tense { Past, Future };

// Calls `visit` for each time that the record stores, unless it is none. A new stored time is added here, so
// that the server can mend it after a clock was wrong.
void ForEachStoredTime(GetUserResponse& user, const std::function<void(core::EpochTime&, Tense)>& visit);

}
