#pragma once

#include "friends/FriendGiftsManager.h"
#include "friends/FriendInviteManager.h"
#include "friends/FriendMessagesManager.h"

namespace economy {
class IPaymentManager;
}

namespace friends {

// Keeps the list of friends and invitations. It is registered only in a game started with --friends.
class IFriendsManager : public core::IService {
public:
    // Whether the server lets clubs have friends. It says so with each tick.
    virtual bool HasServerFriends() const = 0;

    virtual FriendInviteManager& Invites() = 0;
    virtual FriendMessagesManager& Messages() = 0;
    virtual FriendGiftsManager& Gifts() = 0;

    virtual const FriendList& Friends() const = 0; // as the server has told them last
    virtual void RefreshFriends() = 0; // The answer is a FriendsChangedMessage.
    virtual int CurrentFriendCount() const = 0; // of all relations that take a slot
    virtual int MaxFriendSlots() const = 0;
    bool HasFriendSlotsLeft() const { return CurrentFriendCount() < MaxFriendSlots(); }

    // These two ask the player first, and name the price.
    virtual void HelpAllFriends() = 0;
    virtual void ExtendFriendSlots() = 0;

    void DebugSpawnVisitor(int) { } // Friends do not come to the grounds.
};

std::unique_ptr<IFriendsManager> MakeFriendsManager(core::Service<FriendsService>,
    core::Service<core::IMessageBus>, core::Service<net::IChanges>, core::Service<economy::IPaymentManager>,
    core::Service<feedback::IPopupPreviewManager>);

// Returns accepted friends who do not exist, for samples and tests.
FriendList CreateDummyFriends(int amount);

// Opens a friend pack that the club has, or buys one with friend points and opens that. It needs no manager.
void ClaimFriendBooster();

}
