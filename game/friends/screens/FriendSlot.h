#pragma once

#include "model/friends/VOFriend.h"

namespace friends {

NAMED_ENUM(FriendSlotState, Filled, Open, Closed, Deleted)

// One cell of the list of friends. An open or a closed one has no friend.
struct FriendSlot {
    FriendSlotState State = FriendSlotState::Closed;
    FriendRef Friend;
};

// What slots and details ask of the window in which they stand.
class IFriendRequests {
public:
    virtual ~IFriendRequests() = default;
    virtual void OnSlotClicked(const FriendSlot& slot) = 0;
    virtual void ShowMessages(const FriendRef& partner) = 0;
    virtual void OnRemoveClicked(const FriendRef& other) = 0;
};

// Returns the cells for these friends: theirs, the open ones, and closed ones up to the end of a page, at
// least one. A club that has the most slots there can be gets no closed ones.
std::vector<FriendSlot> MakeFriendSlots(FriendList friends, int maxFriendSlots);

}
