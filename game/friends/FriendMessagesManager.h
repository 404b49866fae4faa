#pragma once

#include "friends/FriendsService.h"

namespace friends {

// Sends and fetches what friends write to each other. The friends manager owns it.
class FriendMessagesManager {
public:
    FriendMessagesManager(core::Service<FriendsService>, core::Service<core::IMessageBus>);

    void SendMessage(const VOFriend& receiver, const std::string& text); // The player is told of a refusal.
    void GetMessages(const VOFriend& partner); // From now on they count as read.
    bool FriendHasUnreadMessages(const VOFriend& partner) const;
    int CountFriendsWithMessages() const { return static_cast<int>(_friendsWithMessages.size()); }

    void FriendNewsReceived(const GetFriendNewsResponse& news);

private:
    core::Service<FriendsService> _service;
    core::Service<core::IMessageBus> _bus;
    std::vector<core::MongoId> _friendsWithMessages;
};

}
