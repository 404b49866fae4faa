/*
 * Turns the friends into a sorted row of cells and fills it up with open and closed ones.
 */
#include "friends/screens/FriendSlot.h"

#include "model/friends/FriendChanges.h"

#include <algorithm>

namespace friends {

constexpr size_t kSlotsOnAPage = 6;

std::vector<FriendSlot> MakeFriendSlots(FriendList friends, int maxFriendSlots)
{
    std::ranges::stable_sort(friends, FriendComparer());
    std::vector<FriendSlot> slots;
    for (const FriendRef& other : friends) {
        const core::EpochTime& ended = other->Relation.Deleted;
        if (other->State() != FriendState::Deleted)
            slots.push_back({FriendSlotState::Filled, other});
        else if (ended && core::EpochTime::NOW() - ended < kSecondsToFreeSlot)
            slots.push_back({FriendSlotState::Deleted, other});
        else
            slots.push_back({FriendSlotState::Open});
    }
    while (std::ssize(slots) < maxFriendSlots)
        slots.push_back({FriendSlotState::Open});
    // Rounds up to the next full page, and resize adds cells in the default state, Closed. Thus 4
    // cells become 6, and 6 become 12.
    if (maxFriendSlots < kMostFriendSlots)
        slots.resize((slots.size() / kSlotsOnAPage + 1) * kSlotsOnAPage);
    return slots;
}

}
