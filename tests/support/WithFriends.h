#pragma once

#include "model/friends/FriendsSwitch.h"

namespace test {

// While it lives, games and servers run as if they had been started with --friends. Make it before them.
struct WithFriends {
    WithFriends() { friends::IsSwitchedOn = true; }
    ~WithFriends() { friends::IsSwitchedOn = false; }
};

}
