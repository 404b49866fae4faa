#pragma once

#include "model/friends/VOFriend.h"
#include "ui/BaseWindow.h"

namespace friends {

// Opens the friends' window with one friend's profile, or with the conversation with him.
struct FriendsWindowAction final : ui::BaseWindowAction {
    FriendRef SelectedFriend;
    bool ShowMessages = false;
};

}
