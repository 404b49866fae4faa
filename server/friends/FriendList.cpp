#include "model/club/TeamRules.h"
#include "model/friends/FriendResults.h"
#include "model/friends/FriendsSwitch.h"
#include "model/net/WebMessagePostData.h"
#include "model/park/VOIncome.h"
#include "model/products/VOProductTemplate.h"
#include "model/tasks/AchievementRules.h"
#include "server/GameData.h"
#include "server/friends/Friendships.h"

#include <algorithm>
#include <set>

// A club's list of friends, and what it learns of each.
namespace server {
namespace {

using friends::FriendState;

core::EpochTime TimeOrNever(int64_t seconds)
{
    return seconds ? core::EpochTime(seconds) : core::EpochTime();
}

friends::VORelation RelationOf(Database& tables, const Friendship& own)
{
    const auto stateOf = [&](bool isInviter) {
        if (own.State >= Friendship::Ended)
            return FriendState::Deleted;
        return own.State == Friendship::Accepted || isInviter ? FriendState::Accepted : FriendState::Invite;
    };
    const std::optional<Friendship> other = FindFriendship(tables, own.Other, own.Id);
    return {.Id = own.Id,
        .Friends = {{own.Club, stateOf(own.IsInviter), TimeOrNever(own.Helped)},
            {own.Other, stateOf(!own.IsInviter), TimeOrNever(other ? other->Helped : 0)}},
        .Xp = own.Xp,
        .Created = TimeOrNever(own.Created),
        .Deleted = TimeOrNever(own.EndedAt)};
}

// Returns the last footballer of the lineup in the club's kit.
engine::Ref<club::VOAvatar> FigureOf(const Club& owner)
{
    const club::Players lineup = club::GetTeamPlayers(owner);
    if (lineup.empty())
        return {};
    const auto figure = engine::MakeRef<club::VOAvatar>(*lineup.back()->Avatar);
    figure->Shirt = owner.User->Avatar->Shirt;
    figure->Trousers = owner.User->Avatar->Trousers;
    figure->Socks = owner.User->Avatar->Socks;
    return figure;
}

void WriteProfile(const Club& owner, friends::VOFriend& profile)
{
    const app::GetUserResponse& user = *owner.User;
    profile.Name = user.Username;
    profile.Level = user.CurrentLevel;
    profile.Xp = user.CurrentXp;
    profile.Avatar = FigureOf(owner);
    profile.Emblem = user.Emblem;
    profile.CashBoxUpgrades = user.Income->CurrentUpgradeStage;
    profile.EmployeeCount = static_cast<int>(user.Employees.size());
    profile.FootballerCount = static_cast<int>(user.Players.size());
    std::set<core::MongoId> stars;
    for (const auto& player : user.Players) {
        profile.Level10FootballerCount += player->Level >= 10;
        if (player->Unique)
            stars.insert(player->TemplateId);
    }
    profile.DistinctStars = static_cast<int>(stars.size());
    for (const auto& product : owner.Templates->Products->Templates)
        profile.StarTemplateCount += product->SpecialPlayerInfo && !product->PlayerInfo;
    for (const auto& achievement : owner.Templates->Achievements->Achievements) {
        profile.UserAchievementCount += tasks::FinishedLevels(owner, *achievement);
        profile.AchievementTemplateCount += achievement->LevelCount();
    }
}

friends::FriendRef FriendOf(Call& call, const Friendship& friendship)
{
    const auto profile = engine::MakeRef<friends::VOFriend>();
    profile->Id = friendship.Other;
    profile->Relation = RelationOf(call.Store.Tables(), friendship);
    if (std::optional<Club> other = call.Store.Load(friendship.Other)) {
        other->Templates = call.Data.Templates();
        WriteProfile(*other, *profile);
    }
    return profile;
}

const Method kGetFriends("friends.getFriends", Method::Repeated::Anew, [](Call& call) {
    const int64_t count = call.Parameters[0].AsInteger();
    friends::GetFriendsResult result;
    result.offset = static_cast<int>(std::clamp<int64_t>(call.Parameters[1].AsInteger(), 0, 1000));
    for (const Friendship& friendship : FriendshipsOf(call.Store.Tables(), CallingClub(call))) {
        if (!friends::IsSwitchedOn || !friendship.TakesSlot())
            continue;
        if (result.total++ >= result.offset && std::ssize(result.data) < count)
            result.data.push_back(FriendOf(call, friendship));
        result.friend_jobs += friendship.State == Friendship::Accepted
            && friendship.Helped / kFriendsDay != core::EpochTime::NOW().ToLong() / kFriendsDay;
    }
    return net::JsonOf(result);
});

}
}
