#pragma once

#include "model/club/VOAvatar.h"
#include "model/club/VOEmblemInfo.h"
#include "model/core/EpochTime.h"
#include "model/core/MongoId.h"

#include <string>
#include <vector>

namespace friends {

inline constexpr int kSecondsToFreeSlot = 24 * 60 * 60; // after a friendship has ended

// One side of a relation is Invite until it has agreed. The state of a whole relation is never Invite.
NAMED_ENUM(FriendState, Invite, UserInvited, FriendInvited, Accepted, Deleted)

// One club's side of a relation.
struct VORelationInfo {
    core::MongoId UserId;
    FriendState State{};
    core::EpochTime JobDoneDate; // when this club last helped the other one

    static const engine::Table kTable;
};

// An invitation, and the friendship that becomes of it. The calls of the server name it by its "invite id".
struct VORelation {
    core::MongoId Id;
    std::vector<VORelationInfo> Friends;
    int Xp = 0;
    core::EpochTime Created;
    core::EpochTime Deleted;

    // A relation that lacks one of its sides counts as deleted.
    FriendState GetCurrentState(const core::MongoId& friendId) const;
    // These two ask about the present day, in UTC.
    bool HelpedFriend(const core::MongoId& friendId) const;
    bool FriendHelped(const core::MongoId& friendId) const;
    core::EpochTime FriendHelpedDate(const core::MongoId& friendId) const;

    static const engine::Table kTable;
};

int FriendLevelOf(int relationXp);
inline int GetXpForLevel(int friendLevel) { return 100 * friendLevel * friendLevel; }

// What a club shows to one that it has a relation with. Of a deleted club only id and relation are left.
struct VOFriend {
    core::MongoId Id;
    std::string Note;
    std::string Name;
    std::string AvatarId; // Our server leaves it empty, because a player could write anything there.
    int Level = 0;
    int64_t Xp = 0;
    int CashBoxUpgrades = 0;
    int DistinctStars = 0;
    int StarTemplateCount = 0; // all stars that there are
    int UserAchievementCount = 0; // cups
    int AchievementTemplateCount = 0; // all cups that there are
    int FootballerCount = 0;
    int Level10FootballerCount = 0; // of level 10 or more
    core::DateTime Created;
    VORelation Relation;
    engine::Ref<club::VOAvatar> Avatar; // a footballer in the club's kit
    int EmployeeCount = 0;
    engine::Ref<club::VOEmblemInfo> Emblem;

    FriendState State() const { return Relation.GetCurrentState(Id); }
    const core::MongoId& InviteId() const { return Relation.Id; }
    int FriendLevel() const { return FriendLevelOf(Relation.Xp); }
    int CurrentFriendLevelXp() const { return Relation.Xp; } // counted from level 0
    bool AwaitsHelp() const { return State() == FriendState::Accepted && !Relation.HelpedFriend(Id); }

    static const engine::Table kTable;
};

using FriendRef = engine::Ref<VOFriend>;
using FriendList = std::vector<FriendRef>;

// Orders friends before the invitations that wait for the player's answer, and those before all else.
struct FriendComparer {
    bool operator()(const FriendRef& a, const FriendRef& b) const;
};

}
