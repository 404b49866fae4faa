#include "model/app/AccountChanges.h"
#include "model/friends/FriendResults.h"
#include "model/friends/FriendsSwitch.h"
#include "model/net/WebMessagePostData.h"
#include "server/friends/Friendships.h"

// What friends write to each other. No log shows it.
namespace server {
namespace {

using Result = friends::CreateMessageResult;

constexpr int64_t kMinute = 60; // seconds
constexpr int64_t kMostInAMinute = 10; // of one club
constexpr int64_t kKeptMessages = 100; // of each friendship, the newest

// Returns the friendship that the call names, if it is the caller's and stands.
std::optional<Friendship> FindConversation(Call& call)
{
    const auto friendship =
        FindFriendship(call.Store.Tables(), CallingClub(call), call.Parameters[0].AsText());
    return friendship && friendship->State == Friendship::Accepted ? friendship : std::nullopt;
}

Result Send(Call& call)
{
    const std::optional<Friendship> friendship = FindConversation(call);
    if (!friendship)
        return friends::IsSwitchedOn ? Result::ERROR_UNKNOWN_RECIPIENT : Result::ERROR_DEACTIVATED;
    const std::string text = app::LineFrom(call.Parameters[1].AsText(), friends::kLongestMessage);
    if (text.empty())
        return Result::ERROR_IGNORE;

    Database& tables = call.Store.Tables();
    const int64_t now = core::EpochTime::NOW().ToLong();
    if (tables.Number(
            "SELECT count(*) FROM friend_messages WHERE sender = ? AND created > ? AND created <= ? "
            "AND friendship = ? AND text = ?",
            {friendship->Club, now - kMinute, now, friendship->Id, text})
        > 0)
        return Result::ERROR_DOUBLE;
    if (tables.Number(
            "SELECT count(*) FROM friend_messages WHERE sender = ? AND created > ? AND created <= ?",
            {friendship->Club, now - kMinute, now})
        >= kMostInAMinute)
        return Result::ERROR_SPAM;

    tables.Run(
        "INSERT INTO friend_messages VALUES (?, ?, ?, ?)", {friendship->Id, friendship->Club, now, text});
    tables.Run(
        "DELETE FROM friend_messages WHERE rowid IN "
        "(SELECT rowid FROM friend_messages WHERE friendship = ? ORDER BY rowid DESC LIMIT -1 OFFSET ?)",
        {friendship->Id, kKeptMessages});
    tables.Run("UPDATE friendships SET has_unread = 1 WHERE id = ? AND club = ?",
        {friendship->Id, friendship->Other});
    return Result::SUCCESS;
}

const Method kSendMessage("friends.sendMessage", Method::Repeated::Once,
    [](Call& call) { return net::JsonOf(static_cast<int>(Send(call))); });

// Reading twice does no harm, and a stored reply would outlive the messages that it holds.
const Method kGetMessages("friends.getMessages", Method::Repeated::Anew, [](Call& call) {
    std::vector<friends::VOMessage> messages;
    if (const std::optional<Friendship> friendship = FindConversation(call)) {
        Database& tables = call.Store.Tables();
        tables.Run("UPDATE friendships SET has_unread = 0 WHERE id = ? AND club = ? AND has_unread",
            {friendship->Id, friendship->Club});
        Database::Rows rows = tables.Find(
            "SELECT sender, created, text FROM friend_messages WHERE friendship = ? ORDER BY rowid",
            {friendship->Id});
        while (rows.Next())
            messages.push_back({rows.Text(0), core::EpochTime(rows.Integer(1)), rows.Text(2)});
    }
    return net::JsonOf(messages);
});

}
}
