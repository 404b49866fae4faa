#pragma once

#include "core/MessageBus.h"

namespace net {

// The server is late or out of reach, or answers again.
struct ServerTimeOutMessage : core::MessageBase {
    bool ConnectionEstablished;
};

// A request has been waiting for more than five seconds, or its wait is over.
struct WaitingForServerCommunicationMessage : core::MessageBase {
    bool Waiting;
};

}
