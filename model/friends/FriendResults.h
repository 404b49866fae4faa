#pragma once

#include "model/friends/VOFriend.h"

// What the server's service "friends" is asked, and what it answers.
namespace friends {

inline constexpr int kLongestMessage = 500; // letters

NAMED_ENUM(FriendInviteType, username, id)
NAMED_ENUM(ValidateInviteState, New, Email, Unknown, User, Accepted, Deleted, Amount, Occupied, Blocked,
    ConnectionError, Invite, UserInvited, FriendInvited, Friendfeature)

// The server answers a message with one of the first. The game tells only the second apart.
NAMED_ENUM(CreateMessageResult, SUCCESS = 1, ERROR_UNKNOWN_RECIPIENT, ERROR_DEACTIVATED, ERROR_BLOCKED,
    ERROR_CONNECTION_FAULT, ERROR_SPAM, ERROR_DOUBLE, ERROR_IGNORE)
NAMED_ENUM(FriendMessageResult, MESSAGE_RESULT_SUCCESS = 1, MESSAGE_RESULT_ERROR_SPAM = 6,
    MESSAGE_RESULT_ERROR_DOUBLE = 7)

struct GetFriendsResult {
    int offset = 0;
    int total = 0; // of the relations that take a slot
    int friend_jobs = 0; // the friends who wait for today's help
    FriendList data;

    static const engine::Table kTable;
};

struct FriendSuggestionSettings {
    std::string AvatarId;

    static const engine::Table kTable;
};

// A club that could be invited.
struct VOFriendSuggestion {
    core::MongoId Id;
    std::string Name;
    int Level = 0;
    FriendSuggestionSettings Settings;
    engine::Ref<club::VOEmblemInfo> Emblem;

    static const engine::Table kTable;
};

struct VOMessage {
    core::MongoId Sender;
    core::EpochTime Created;
    std::string Message;

    static const engine::Table kTable;
};

struct ValidateInviteResult {
    bool Success = false;
    bool IsEmail = false;
    std::string Username;
    ValidateInviteState State{};
    std::string Email;

    static const engine::Table kTable;
};

struct AcceptInviteResult {
    bool Success = false;
    ValidateInviteState Reason{};

    static const engine::Table kTable;
};

// The gifts that one friend has sent.
struct VOFriendGiftList {
    core::MongoId InviteId;
    std::string UserName;
    std::vector<std::string> ProductIds;
    std::vector<core::MongoId> UserProductIds; // One for each product; it also names the gift.

    bool operator==(const VOFriendGiftList&) const = default;

    static const engine::Table kTable;
};

struct PointsToFetch {
    core::MongoId InviteId;
    int Received = 0;
    int Collected = 0;

    static const engine::Table kTable;
};

// What the answer to each tick tells. Gifts are told again and again until they are collected.
struct GetFriendNewsResponse {
    std::vector<PointsToFetch> Points;
    int CurrentInvites = 0;
    std::vector<core::MongoId> FriendsWithMessages; // the ids of their clubs
    std::vector<VOFriendGiftList> ReceivedGifts;

    static const engine::Table kTable;
};

// No call returns the last three: suggestions and messages come as bare lists, and helping is a change.
struct GetFriendSuggestionsResult {
    std::vector<VOFriendSuggestion> data;

    static const engine::Table kTable;
};

struct GetMessagesResult {
    bool InboxEnabled = false;
    int Offset = 0;
    int Total = 0;
    std::vector<VOMessage> Data;

    static const engine::Table kTable;
};

struct JobDoneResult {
    int GrantedPoints = 0;
    core::MongoId InviteId;

    static const engine::Table kTable;
};

}
