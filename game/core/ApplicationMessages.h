#pragma once

#include "core/MessageBus.h"
#include "model/core/MongoId.h"

#include <functional>

namespace core {

// The window was minimised: the game stands still until it is back.
struct GamePausedMessage : MessageBase { };
struct GameResumedMessage : MessageBase { };

// The window gained or lost the focus.
struct ApplicationFocusedMessage : MessageBase { };

// The player visits a friend's park, or comes home.
struct SwitchToFriendParkMessage : MessageBase {
    MongoId UserId;
    std::function<void()> Callback{}; // once he is there
};
struct SwitchToOwnParkMessage : MessageBase {
    std::function<void()> Callback{};
    float FriendsWindowDelay = 0; // seconds
};

// Asks the game to save and end.
struct QuitGameMessage : MessageBase { };

}
