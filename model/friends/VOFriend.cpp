#include "model/friends/VOFriend.h"

#include "engine/base/Table.h"

#include <algorithm>
#include <cmath>

namespace friends {
namespace {

enum class Side { Own, Friend };

const VORelationInfo* FindSide(const VORelation& relation, const core::MongoId& friendId, Side side)
{
    const auto found = std::ranges::find_if(
        relation.Friends, [&](auto& info) { return (info.UserId == friendId) == (side == Side::Friend); });
    return found == relation.Friends.end() ? nullptr : &*found;
}

bool HasHelpedToday(const VORelationInfo* side)
{
    return side && side->JobDoneDate
        && core::Clocks::DateEqualsToday(side->JobDoneDate.DateTime(), core::CalendarDay::Utc);
}

int RankOf(FriendState state)
{
    return state == FriendState::Accepted ? 0 : state == FriendState::FriendInvited ? 1 : 2;
}

}

const engine::Table VORelationInfo::kTable = engine::Describe<VORelationInfo>("VORelationInfo",
    {
        {"user_id", &VORelationInfo::UserId},
        {"state", &VORelationInfo::State},
        {"job_done_date", &VORelationInfo::JobDoneDate},
    });

const engine::Table VORelation::kTable = engine::Describe<VORelation>("VORelation",
    {
        {"_id", &VORelation::Id},
        {"friends", &VORelation::Friends},
        {"xp", &VORelation::Xp},
        {"created", &VORelation::Created},
        {"deleted", &VORelation::Deleted},
    });

FriendState VORelation::GetCurrentState(const core::MongoId& friendId) const
{
    const VORelationInfo* const own = FindSide(*this, friendId, Side::Own);
    const VORelationInfo* const other = FindSide(*this, friendId, Side::Friend);
    if (!own || !other || own->State == FriendState::Deleted || other->State == FriendState::Deleted)
        return FriendState::Deleted;
    if (own->State == FriendState::Accepted && other->State == FriendState::Accepted)
        return FriendState::Accepted;
    if (own->State == FriendState::Invite)
        return FriendState::FriendInvited;
    return other->State == FriendState::Invite ? FriendState::UserInvited : FriendState::Deleted;
}

bool VORelation::HelpedFriend(const core::MongoId& friendId) const
{
    return HasHelpedToday(FindSide(*this, friendId, Side::Own));
}

bool VORelation::FriendHelped(const core::MongoId& friendId) const
{
    return HasHelpedToday(FindSide(*this, friendId, Side::Friend));
}

core::EpochTime VORelation::FriendHelpedDate(const core::MongoId& friendId) const
{
    const VORelationInfo* const other = FindSide(*this, friendId, Side::Friend);
    return other ? other->JobDoneDate : core::EpochTime();
}

int FriendLevelOf(int relationXp)
{
    return static_cast<int>(std::sqrt(static_cast<float>(std::max(relationXp, 0))) / 10);
}

const engine::Table VOFriend::kTable = engine::Describe<VOFriend>("VOFriend",
    {
        {"_id", &VOFriend::Id},
        {"note", &VOFriend::Note},
        {"login", &VOFriend::Name},
        {"avatar_id", &VOFriend::AvatarId},
        {"current_level", &VOFriend::Level},
        {"current_xp", &VOFriend::Xp},
        {"extension_count", &VOFriend::CashBoxUpgrades},
        {"distinct_animals", &VOFriend::DistinctStars},
        {"animal_template_count", &VOFriend::StarTemplateCount},
        {"user_achievement_count", &VOFriend::UserAchievementCount},
        {"achievements_count", &VOFriend::AchievementTemplateCount},
        {"animal_babies", &VOFriend::FootballerCount},
        {"level_10_animals", &VOFriend::Level10FootballerCount},
        {"created", &VOFriend::Created},
        {"relation", &VOFriend::Relation},
        {"avatar", &VOFriend::Avatar},
        {"employee_count", &VOFriend::EmployeeCount},
        {"emblem", &VOFriend::Emblem},
    });

bool FriendComparer::operator()(const FriendRef& a, const FriendRef& b) const
{
    return RankOf(a->State()) < RankOf(b->State());
}

}
