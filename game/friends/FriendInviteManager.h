#pragma once

#include "friends/FriendsService.h"

namespace friends {

class IFriendsManager;
struct FriendInviteNotificationData;

// Invites other clubs and answers their invitations. The friends manager owns it.
class FriendInviteManager {
public:
    FriendInviteManager(
        core::Service<FriendsService>, core::Service<core::IMessageBus>, IFriendsManager& friends);

    void OpenFriendInvite(); // Shows the popup that invites, or says that no slot is free.
    void CreateInvite(const std::string& name);
    void CreateInviteById(const core::MongoId& clubId);
    // These two ask the player first.
    void AcceptInvite(const FriendRef& inviter);
    void DeleteInvite(const FriendRef& other);
    // This one does not. It is for the button of a popup that shows the notification.
    void DeclineInvite(const FriendInviteNotificationData& notification);
    void GetFriendSuggestions();

    int CurrentInvites() const { return _currentInvites; } // those that wait for the player's answer
    void FriendNewsReceived(const GetFriendNewsResponse& news) { SetCurrentInvites(news.CurrentInvites); }

private:
    void Invite(const std::string& name, FriendInviteType type);
    void ShowRefusal(const ValidateInviteResult& result);
    void Accept(const core::MongoId& inviteId);
    void Remove(const core::MongoId& inviteId, FriendState state);
    void SetCurrentInvites(int count);

    core::Service<FriendsService> _service;
    core::Service<core::IMessageBus> _bus;
    IFriendsManager& _friends;
    int _currentInvites = 0;
};

}
