#pragma once

#include "core/MessageBus.h"
#include "engine/base/Enum.h"
#include "model/net/WebError.h"

#include <optional>

namespace core {

// Why the game ends.
NAMED_ENUM(TerminateError, UncaughtException = 0, CriticalCommunicationFault = 1,
    CriticalCommunicationTimeout = 2, ForceRestart = 3, ClubDeleted = 4, OtherVersion = 5)

// The game must end; after a time-out the player may try again instead.
struct TerminateGameMessage : MessageBase {
    TerminateError ErrorType;
    std::optional<net::WebError> Error; // of the call that failed, if one did
    bool ShowPopup = true; // before it ends
};

}
