#pragma once

#include "model/friends/FriendResults.h"
#include "net/ZeJsonCall.h"

namespace friends {

// The calls that name a friend take the id of the relation, not that of his club.
struct FriendsService : net::BaseService {
    explicit FriendsService(core::Service<net::IRemoteServices> remoting)
        : BaseService(remoting, "friends")
    {
    }

    net::ZeJsonCall<GetFriendsResult> getFriends{*this, "getFriends"}; // with count and offset
    net::ZeJsonCall<std::vector<VOFriendSuggestion>> getFriendSuggestions{*this, "getFriendSuggestions"};
    net::ZeJsonCall<ValidateInviteResult> createInvite{*this, "createInvite"}; // with a name and its type
    net::ZeJsonCall<AcceptInviteResult> acceptInvite{*this, "acceptInvite"};
    net::ZeJsonCall<bool> deleteInvite{*this, "removeInvite"};
    net::ZeJsonCall<FriendMessageResult> sendMessage{*this, "sendMessage", net::Logged::WithoutParameters};
    net::ZeJsonCall<std::vector<VOMessage>> getMessages{*this, "getMessages", net::Logged::WithoutParameters};
};

}
