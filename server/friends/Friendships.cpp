#include "server/friends/Friendships.h"

#include "model/friends/FriendsSwitch.h"
#include "server/friends/Directory.h"

namespace server {
namespace {

// A relation has a row for each of its two clubs. What they share is written to both.
const Schema kFriends("friends",
    {
        "CREATE TABLE friendships (id TEXT, club TEXT, other TEXT, is_inviter INTEGER, state INTEGER DEFAULT "
        "0, "
        "xp INTEGER DEFAULT 0, created INTEGER, ended INTEGER DEFAULT 0, helped INTEGER DEFAULT 0, "
        "has_unread INTEGER DEFAULT 0, UNIQUE (id, club))",
        "CREATE INDEX friendships_of_club ON friendships (club)",
        "CREATE TABLE friend_messages (friendship TEXT, sender TEXT, created INTEGER, text TEXT)",
        "CREATE INDEX friend_messages_of_friendship ON friend_messages (friendship)",
        "CREATE INDEX friend_messages_of_sender ON friend_messages (sender, created)",
        "CREATE TABLE friend_gifts (id TEXT PRIMARY KEY, club TEXT, friendship TEXT, sender TEXT, product "
        "TEXT)",
        "CREATE INDEX friend_gifts_of_club ON friend_gifts (club)",
        "CREATE TABLE earned_gift_selections (club TEXT)",
        "CREATE INDEX earned_gift_selections_of_club ON earned_gift_selections (club)",
    });

int64_t Now() { return core::EpochTime::NOW().ToLong(); }

Friendship FriendshipOf(const Database::Rows& row)
{
    return {row.Text(0), row.Text(1), row.Text(2), row.Integer(3) != 0,
        static_cast<Friendship::Stage>(row.Integer(4)), static_cast<int>(row.Integer(5)), row.Integer(6),
        row.Integer(7), row.Integer(8), row.Integer(9) != 0};
}

}

bool Friendship::EndedRecently() const
{
    return State >= Ended && EndedAt <= Now() && EndedAt > Now() - kFriendsDay;
}

std::string CallingClub(const Call& call)
{
    const bool isPlaying = !call.Session.Replaced && directory::Find(call.Store.Tables(), call.Session.Club);
    return isPlaying ? call.Session.Club : call.LoadClub().User->Id.Value();
}

std::vector<Friendship> FriendshipsOf(Database& tables, std::string_view club)
{
    std::vector<Friendship> all;
    Database::Rows rows = tables.Find("SELECT * FROM friendships WHERE club = ? ORDER BY rowid", {club});
    while (rows.Next())
        all.push_back(FriendshipOf(rows));
    return all;
}

std::optional<Friendship> FindFriendship(Database& tables, std::string_view club, std::string_view id)
{
    Database::Rows rows = tables.Find("SELECT * FROM friendships WHERE id = ? AND club = ?", {id, club});
    return friends::IsSwitchedOn && rows.Next() ? std::optional(FriendshipOf(rows)) : std::nullopt;
}

void BeginFriendship(Database& tables, std::string_view inviter, std::string_view invited)
{
    tables.Run("DELETE FROM friendships WHERE club IN (?, ?) AND state >= ? AND ended < ?",
        {inviter, invited, Friendship::Ended, Now() - 2 * kFriendsDay});
    tables.Run("INSERT INTO friendships (id, club, other, is_inviter, created) "
               "VALUES (?1, ?2, ?3, 1, ?4), (?1, ?3, ?2, 0, ?4)",
        {core::MongoId::CreateNew().Value(), inviter, invited, Now()});
}

void AcceptFriendship(Database& tables, const Friendship& invitation)
{
    tables.Run("UPDATE friendships SET state = ? WHERE id = ?", {Friendship::Accepted, invitation.Id});
}

bool EndFriendship(Database& tables, const Friendship& friendship)
{
    if (friendship.State >= Friendship::Ended)
        return false;
    const auto state = friendship.State == Friendship::Accepted ? Friendship::Ended : Friendship::Dropped;
    tables.Run("UPDATE friendships SET state = ?, ended = ?, has_unread = 0 WHERE id = ?",
        {state, Now(), friendship.Id});
    tables.Run("DELETE FROM friend_messages WHERE friendship = ?", {friendship.Id});
    return true;
}

void LeaveAllFriends(Database& tables, std::string_view club)
{
    for (const Friendship& friendship : FriendshipsOf(tables, club))
        EndFriendship(tables, friendship);
    tables.Run("DELETE FROM friendships WHERE club = ?", {club});
    tables.Run("DELETE FROM friend_gifts WHERE club = ?", {club});
    tables.Run("DELETE FROM earned_gift_selections WHERE club = ?", {club});
    directory::Forget(tables, club);
}

}
