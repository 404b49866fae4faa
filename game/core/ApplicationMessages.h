#pragma once

#include "core/MessageBus.h"
#include "model/core/MongoId.h"

#include <functional>

namespace app {

// The window was minimised: the game stands still until it is back.
struct GamePausedMessage : core::MessageBase { };
struct GameResumedMessage : core::MessageBase { };

// The window gained or lost the focus.
struct ApplicationFocusedMessage : core::MessageBase { };

// The player visits a friend's park, or comes home.
struct SwitchToFriendParkMessage : core::MessageBase {
    core::MongoId UserId;
    std::function<void()> Callback{}; // once he is there
};
struct SwitchToOwnParkMessage : core::MessageBase {
    std::function<void()> Callback{};
    float FriendsWindowDelay = 0; // seconds
};

// Asks the game to save and end.
struct QuitGameMessage : core::MessageBase { };

}
