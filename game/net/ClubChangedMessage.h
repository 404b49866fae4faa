#pragma once

#include "model/core/Message.h"

namespace net {

// Follows the messages of every change, and of all that the server told unasked.
struct ClubChangedMessage : core::MessageBase { };

}
