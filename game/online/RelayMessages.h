#pragma once

#include "core/MessageBus.h"
#include "model/online/RelayRoom.h"

#include <string>

namespace online {

// The opponent's plan for this turn, as he has sent it. The match reads and checks it.
struct OpponentTurnReceivedMessage : core::MessageBase {
    std::string Actions;
};

// The connection was lost, and this game is back in the room of its match.
struct RejoinedGameMessage : core::MessageBase { };

struct GameRematchWantedMessage : core::MessageBase {
    bool LocalPlayer = false; // The user asks, not his opponent.
};

struct GameRematchAcceptedMessage : core::MessageBase {
    bool LocalPlayer = false;
};

// The room has both its players.
struct RelayFoundRoomMessage : core::MessageBase { };

// A player is gone for good: the opponent, or the local one when the own connection cannot be mended.
struct RelayPlayerDisconnectedMessage : core::MessageBase {
    RelayPlayer Player;
};

// The opponent has lost his connection, or has it again.
struct PlayerActivityChangedMessage : core::MessageBase {
    RelayPlayer Player;
};

// The relay has called the room's match off. It costs nobody anything.
struct GameVoidMessage : core::MessageBase { };

}
