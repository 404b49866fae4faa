#pragma once

#include "core/MessageBus.h"

namespace app {

// The window was minimised: the game stands still until it is back.
struct GamePausedMessage : core::MessageBase { };
struct GameResumedMessage : core::MessageBase { };

// The window gained or lost the focus.
struct ApplicationFocusedMessage : core::MessageBase { };

}
