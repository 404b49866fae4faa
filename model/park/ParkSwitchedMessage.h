#pragma once

#include "model/core/Message.h"

namespace park {

// The player sees other grounds now: his own, or a friend's.
struct ParkSwitchedMessage : core::MessageBase {
    bool IsOwn;
};

}
