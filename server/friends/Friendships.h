#pragma once

#include "server/Method.h"

#include <optional>
#include <string>
#include <vector>

// The relations between clubs. A request never writes another club's record, because that club's game may be
// running: what it causes for others waits in the tables of this folder.
namespace server {

inline constexpr int64_t kFriendsDay = 24 * 60 * 60; // seconds

// A relation as one of its two clubs has it. Times are unix seconds, and 0 is never.
struct Friendship {
    // Dropped is an invitation that was declined or withdrawn. The numbers are stored.
    enum Stage : int64_t { Invited, Accepted, Ended, Dropped };

    std::string Id, Club, Other;
    bool IsInviter = false;
    Stage State = Invited;
    int Xp = 0;
    int64_t Created = 0, EndedAt = 0;
    int64_t Helped = 0; // when this club last helped the other one
    bool HasUnread = false;

    bool EndedRecently() const; // within the last day; a time that lies ahead does not count
    bool TakesSlot() const { return State <= Accepted || (State == Ended && EndedRecently()); }
};

// Returns the id of the caller's club. Without a login the call ends with an error.
std::string CallingClub(const Call& call);

// Returns all relations of the club, the oldest first, and among them some that are over.
std::vector<Friendship> FriendshipsOf(Database& tables, std::string_view club);
// Returns nothing for an id that is unknown or belongs to other clubs, and on a server without friends.
std::optional<Friendship> FindFriendship(Database& tables, std::string_view club, std::string_view id);

void BeginFriendship(Database& tables, std::string_view inviter, std::string_view invited);
void AcceptFriendship(Database& tables, const Friendship& invitation);
// Ends a friendship or drops an invitation, and erases its messages. Returns false when it is over already.
bool EndFriendship(Database& tables, const Friendship& friendship);

// Ends the relations of a club that is being deleted, and erases what waits for it.
void LeaveAllFriends(Database& tables, std::string_view club);

}
