#include "friends/FriendsManager.h"
#include "friends/screens/FriendSlot.h"
#include "model/app/StatisticRules.h"
#include "model/friends/FriendChanges.h"
#include "model/products/WarehouseRules.h"
#include "support/Clubs.h"

#include <set>

namespace friends {
namespace {

using economy::Currency;
using enum FriendState;

TEST(FriendRules, BothSidesMakeTheStateOfARelation)
{
    const FriendState cases[][3] = {{Accepted, Accepted, Accepted}, {Accepted, Invite, UserInvited},
        {Invite, Accepted, FriendInvited}, {Invite, Invite, FriendInvited}, {Invite, Deleted, Deleted},
        {Accepted, UserInvited, Deleted}};
    for (const auto& [own, theirs, both] : cases) {
        const VORelation relation{.Friends = {{"them", theirs}, {"us", own}}};
        EXPECT_EQ(relation.GetCurrentState("them"), both) << engine::ToJson(relation);
    }
    const VORelation half{.Friends = {{"them", Accepted}}};
    EXPECT_EQ(half.GetCurrentState("them"), Deleted);
    EXPECT_FALSE(half.HelpedFriend("them"));
    for (const auto& [xp, level] : {std::pair{99, 0}, {100, 1}, {399, 1}, {400, 2}, {10'000, 10}, {-5, 0}})
        EXPECT_EQ(FriendLevelOf(xp), level) << xp;
}

TEST(FriendRules, SlotsAreOrderedAndEndInALockedOne)
{
    const auto states = [](const FriendList& friends, int slots) {
        std::string letters;
        for (const FriendSlot& slot : MakeFriendSlots(friends, slots))
            letters +=
                slot.Friend && slot.Friend->State() == FriendInvited ? 'I' : engine::NameOf(slot.State)[0];
        return letters;
    };
    const FriendList friends = CreateDummyFriends(5);
    for (const auto& [index, hoursAgo] : {std::pair{0, 24}, {2, 2}}) {
        friends[index]->Relation.Friends[0].State = Deleted;
        friends[index]->Relation.Deleted = core::EpochTime::NOW();
        friends[index]->Relation.Deleted.Add(-3600.0 * hoursAgo);
    }
    friends[3]->Relation.Friends[1].State = Invite;
    EXPECT_EQ(states(friends, 5), "FFIODC");
    EXPECT_EQ(states(friends, 2), "FFIODC");
    EXPECT_EQ(states({}, 6), "OOOOOOCCCCCC");
    EXPECT_EQ(states({}, kMostFriendSlots), std::string(kMostFriendSlots, 'O'));
}

TEST(FriendRules, HelpCostsAGemEachAndBeyondAFullPurseGivesOnlyExperience)
{
    model::Club club = test::NewClub();
    club.User->CurrentLevel = 4;
    const int64_t xp = club.User->CurrentXp, gems = BalanceOf(club, Currency::Premium);
    ChangeBalance(club, Currency::Friend_point, 28);
    test::ExpectRefused(club, CompleteAllFriendJobsRequestCommand{.InviteIds = {"a", "b", "a"}});
    test::ExpectRefused(club, ClaimBoosterRequest());
    test::Make(club, CompleteAllFriendJobsRequestCommand{.InviteIds = {"a", "b", "c"}});
    EXPECT_EQ(club.User->CurrentXp, xp + 51);
    EXPECT_EQ(BalanceOf(club, Currency::Premium), gems - 3);
    EXPECT_EQ(BalanceOf(club, Currency::Friend_point), 30);
    EXPECT_EQ(app::GetStatValue(club, "friends_helped"), 3);

    club.User->MaxFriendSlots = kMostFriendSlots - 1;
    ChangeBalance(club, Currency::Premium, 100);
    test::Make(club, ExtendMaxFriendSlotsCommand());
    test::ExpectRefused(club, ExtendMaxFriendSlotsCommand());
}

TEST(FriendRules, ARollDrawsDifferentGiftsAndOnlyTheyCanBeChosen)
{
    model::Club club = test::NewClub();
    const std::vector<std::string> rolled = RollFriendGifts(club, 5);
    EXPECT_EQ(std::set(rolled.begin(), rolled.end()).size(), 3u);
    club.User->PendingFriendGifts = {
        engine::MakeRef<VOFriendGiftSelection>(VOFriendGiftSelection{"gifts", rolled, 5})};
    test::ExpectRefused(club, ChooseFriendGiftCommand{"gifts", "product_drink_gold"});
    const int before = products::GetProductCount(club, rolled[1]);
    test::Make(club, ChooseFriendGiftCommand{"gifts", rolled[1]});
    EXPECT_EQ(products::GetProductCount(club, rolled[1]), before + 1);
    test::ExpectRefused(club, ChooseFriendGiftCommand{"gifts", rolled[0]});
    test::ExpectRefused(club, RerollFriendGiftsRequest{.Id = "gifts"});

    // A gift may be two levels ahead of the club.
    const auto templates = engine::MakeRef<model::Templates>(engine::DeepClone(*club.Templates));
    for (const auto& product : templates->Products->Templates)
        product->MinLevel = product->Id == "product_drink_bronze" ? 7 : 8;
    club.Templates = templates;
    EXPECT_EQ(RollFriendGifts(club, 5), std::vector<std::string>{"product_drink_bronze"});
    EXPECT_TRUE(RollFriendGifts(club, 4).empty());
}

}
}
