#pragma once

#include "core/MessageBus.h"

namespace match_flow {

// Shows or hides the name and the stats of every footballer on the pitch.
struct ShowPlayerInfoMessage : core::MessageBase {
    bool Show = false;
};

}
