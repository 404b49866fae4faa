#include "server/friends/FriendGifts.h"

#include "model/Change.h"
#include "model/friends/FriendChanges.h"
#include "model/friends/FriendResults.h"
#include "model/friends/FriendsSwitch.h"
#include "model/friends/VOFriendGiftSelection.h"
#include "model/net/WebMessagePostData.h"
#include "server/Command.h"
#include "server/ParkTick.h"
#include "server/friends/Directory.h"
#include "server/friends/Friendships.h"

#include <algorithm>

// Helping friends, the gifts that come of it, and the news that tell of them.
namespace server {
namespace {

using economy::PaymentFailure;

constexpr int kXpForHelp = 10; // of the relation
constexpr const char* kGiftForHelp = "product_drink_bronze";
constexpr int64_t kMostGiftsTold = 100; // in one tick; the others follow once these are collected

engine::JsonText Fault(PaymentFailure why)
{
    return net::JsonOf(economy::PaymentResponse{economy::PaymentResultIdent::Fault, why});
}

// A friendship that has just ended still counts, because the helper's game may not know of that yet.
bool MayHelp(const Friendship& friendship, const Club& club)
{
    return friendship.State != Friendship::Invited && friendship.TakesSlot()
        && friendship.Helped / kFriendsDay != club.Now.ToLong() / kFriendsDay;
}

void Help(Database& tables, const Friendship& friendship, const Club& club)
{
    const int xp = friendship.Xp + kXpForHelp;
    tables.Run("UPDATE friendships SET xp = ? WHERE id = ?", {int64_t{xp}, friendship.Id});
    tables.Run("UPDATE friendships SET helped = ? WHERE id = ? AND club = ?",
        {club.Now.ToLong(), friendship.Id, friendship.Club});
    if (!directory::Find(tables, friendship.Other)) // It has been deleted.
        return;
    tables.Run("INSERT INTO friend_gifts VALUES (?, ?, ?, ?, ?)",
        {core::MongoId::CreateNew().Value(), friendship.Other, friendship.Id, friendship.Club, kGiftForHelp});
    if (friends::FriendLevelOf(xp) > friends::FriendLevelOf(friendship.Xp))
        tables.Run("INSERT INTO earned_gift_selections VALUES (?), (?)", {friendship.Club, friendship.Other});
}

const Command kHelp("completeAllFriendJobs", [](Club& club, const engine::JsonValue& entry, Call& call) {
    using Change = friends::CompleteAllFriendJobsRequestCommand;
    Change change;
    engine::ReadJson(entry, change);
    std::vector<Friendship> helped;
    for (const core::MongoId& id : change.InviteIds) {
        const auto friendship = FindFriendship(call.Store.Tables(), club.User->Id.Value(), id.Value());
        if (!friendship || !MayHelp(*friendship, club))
            return Fault(PaymentFailure::Invalid);
        helped.push_back(*friendship);
    }
    if (const PaymentFailure failure = model::RepeatChange<Change>(entry, club);
        failure != PaymentFailure::None)
        return Fault(failure);
    for (const Friendship& friendship : helped)
        Help(call.Store.Tables(), friendship, club);
    return Done();
});

const Command kCollect("collectFriendGifts", [](Club& club, const engine::JsonValue& entry, Call& call) {
    friends::CollectFriendGiftsCommand change;
    engine::ReadJson(entry, change);
    if (!change.IsPossible(club))
        return Fault(PaymentFailure::Invalid);
    Database& tables = call.Store.Tables();
    for (size_t i = 0; i < change.ProductIds.size(); ++i) {
        if (!tables.Number("SELECT count(*) FROM friend_gifts WHERE id = ? AND club = ? AND product = ?",
                {change.UserProductIds[i].Value(), club.User->Id.Value(), change.ProductIds[i]}))
            return Fault(PaymentFailure::Invalid);
    }
    model::RepeatChange<friends::CollectFriendGiftsCommand>(entry, club);
    for (const core::MongoId& id : change.UserProductIds)
        tables.Run("DELETE FROM friend_gifts WHERE id = ?", {id.Value()});
    return Done();
});

std::vector<friends::VOFriendGiftList> GiftsFor(Database& tables, const std::string& club)
{
    std::vector<friends::VOFriendGiftList> lists;
    Database::Rows rows = tables.Find(
        "SELECT friendship, sender, product, id FROM friend_gifts WHERE club = ? ORDER BY rowid LIMIT ?",
        {club, kMostGiftsTold});
    while (rows.Next()) {
        const core::MongoId friendship = rows.Text(0);
        auto list = std::ranges::find(lists, friendship, &friends::VOFriendGiftList::InviteId);
        if (list == lists.end()) {
            const std::optional<directory::Listing> sender = directory::Find(tables, rows.Text(1));
            list = lists.insert(list, {.InviteId = friendship, .UserName = sender ? sender->Name : ""});
        }
        list->ProductIds.push_back(rows.Text(2));
        list->UserProductIds.emplace_back(rows.Text(3));
    }
    return lists;
}

const TickNews kFriendNews([](Club& club, Call& call, park::ParkSimulationResponse& answer) {
    if (!friends::IsSwitchedOn)
        return;
    const std::string& id = club.User->Id.Value();
    friends::GetFriendNewsResponse news{.ReceivedGifts = GiftsFor(call.Store.Tables(), id)};
    for (const Friendship& friendship : FriendshipsOf(call.Store.Tables(), id)) {
        news.CurrentInvites += friendship.State == Friendship::Invited && !friendship.IsInviter;
        if (friendship.HasUnread)
            news.FriendsWithMessages.emplace_back(friendship.Other);
    }
    answer.FriendNews = net::JsonOf(news);
});

}

void RollEarnedGiftSelections(Database& tables, Club& club)
{
    if (!friends::IsSwitchedOn)
        return;
    const std::string& id = club.User->Id.Value();
    for (int64_t left = tables.Number("SELECT count(*) FROM earned_gift_selections WHERE club = ?", {id});
         left > 0; --left) {
        const auto selection = engine::MakeRef<friends::VOFriendGiftSelection>();
        selection->Id = core::MongoId::CreateNew();
        selection->Level = club.User->CurrentLevel;
        selection->ProductIds = friends::RollFriendGifts(club, selection->Level);
        if (!selection->ProductIds.empty())
            club.User->PendingFriendGifts.push_back(selection);
    }
    tables.Run("DELETE FROM earned_gift_selections WHERE club = ?", {id});
}

}
