#pragma once

#include "core/MessageBus.h"
#include "model/friends/FriendResults.h"

// What the friends' managers tell the screens.
namespace friends {

struct FriendsChangedMessage : core::MessageBase {
    FriendList Friends;
    int Total = 0;
    int HandleAllFriendsCount = 0; // the friends who wait for today's help
};

// Follows each tick and each answer to an acceptance.
struct FriendInvitesReceivedMessage : core::MessageBase {
    int Count = 0;
};

// The server has answered an invitation or a removal, whatever came of it.
struct FriendInvitedMessage : core::MessageBase { };
struct FriendRemovedMessage : core::MessageBase { };

struct FriendSuggestionsReceivedMessage : core::MessageBase {
    std::vector<VOFriendSuggestion> Suggestions;
};

struct FriendMessageCreatedMessage : core::MessageBase {
    FriendMessageResult Result{};
    core::MongoId InviteId;
};

struct FriendMessagesReceivedMessage : core::MessageBase {
    std::vector<VOMessage> Messages;
    core::MongoId InviteId;
};

struct UnreadMessagesCountChangedMessage : core::MessageBase {
    int Count = 0; // of friends, not of messages
};

// A list that a screen may be waiting for will not come.
enum class AwaitedList { Friends, Suggestions, Messages };
struct FriendListFailedMessage : core::MessageBase {
    AwaitedList List{};
};

}
