#include "model/friends/FriendChanges.h"

#include "engine/base/Text.h"
#include "model/Change.h"
#include "model/app/LevelChanges.h"
#include "model/app/StatisticRules.h"
#include "model/boosters/BoosterChanges.h"
#include "model/boosters/BoosterRoll.h"
#include "model/friends/VOFriendGiftSelection.h"
#include "model/products/WarehouseRules.h"

#include <algorithm>
#include <cmath>
#include <set>

namespace friends {
namespace {

using economy::PaymentFailure;

constexpr size_t kGiftsToChooseFrom = 3;

PaymentFailure InvalidUnless(bool isPossible)
{
    return isPossible ? PaymentFailure::None : PaymentFailure::Invalid;
}

bool AreDistinct(const std::vector<core::MongoId>& ids)
{
    const std::set<core::MongoId> distinct(ids.begin(), ids.end());
    return distinct.size() == ids.size() && !distinct.contains({});
}

}

std::vector<std::string> RollFriendGifts(model::Club& club, int level)
{
    const float highest = static_cast<float>(level) + club.Templates->Constant("friend_gift_level_range");
    std::vector<std::string> candidates, drawn;
    for (const auto& product : club.Templates->Products->Templates) {
        if (product->InFriendGift && static_cast<float>(product->MinLevel) <= highest)
            candidates.push_back(product->Id.Value());
    }
    while (drawn.size() < kGiftsToChooseFrom && !candidates.empty()) {
        const int index = club.Draw(static_cast<int>(candidates.size()));
        drawn.push_back(candidates.at(static_cast<size_t>(index)));
        candidates.erase(candidates.begin() + index);
    }
    return drawn;
}

const engine::Table CompleteAllFriendJobsRequestCommand::kTable =
    model::DescribeChange<CompleteAllFriendJobsRequestCommand, economy::Paid>(
        "completeAllFriendJobs", {{"invite_ids", &CompleteAllFriendJobsRequestCommand::InviteIds}});

PaymentFailure CompleteAllFriendJobsRequestCommand::Check(const model::Club&) const
{
    return InvalidUnless(std::ssize(InviteIds) <= kMostFriendSlots && AreDistinct(InviteIds));
}

economy::Price CompleteAllFriendJobsRequestCommand::Price(const model::Club& club) const
{
    return economy::Price(economy::GetBuyOption(club, BUY_OPTION)).Times(std::ssize(InviteIds));
}

void CompleteAllFriendJobsRequestCommand::Apply(model::Club& club)
{
    const int helped = static_cast<int>(InviteIds.size());
    if (helped == 0)
        return;
    const float xpEach = club.Templates->Constant("friend_help_xp_base")
        + club.Templates->Constant("friend_help_xp_increase")
            * static_cast<float>(club.User->CurrentLevel - 1);
    app::GrantXp(club, helped * engine::ToInt32(std::floor(xpEach)));
    economy::ChangeBalance(club, economy::Currency::Friend_point, helped);
    app::IncrementStat(club, app::StatisticTypes::TYPE_FRIENDS_HELPED, static_cast<float>(helped));
}

const engine::Table ExtendMaxFriendSlotsCommand::kTable =
    model::DescribeChange<ExtendMaxFriendSlotsCommand, economy::Paid>("extendMaxFriendSlots");

PaymentFailure ExtendMaxFriendSlotsCommand::Check(const model::Club& club) const
{
    return InvalidUnless(club.User->MaxFriendSlots < kMostFriendSlots);
}

economy::Price ExtendMaxFriendSlotsCommand::Price(const model::Club& club) const
{
    return economy::GetBuyOption(club, BUY_OPTION);
}

void ExtendMaxFriendSlotsCommand::Apply(model::Club& club) { ++club.User->MaxFriendSlots; }

const engine::Table ClaimBoosterRequest::kTable = model::DescribeChange<ClaimBoosterRequest, economy::Paid>(
    "claimFriendBooster", {{"booster_instance_id", &ClaimBoosterRequest::BoosterInstanceId}});

// Nobody pays for a pack that could not be opened.
PaymentFailure ClaimBoosterRequest::Check(const model::Club& club) const
{
    return InvalidUnless(!boosters::FindRollFault(club, club.User->CurrentLevel, FRIEND_BOOSTER_ID));
}

economy::Price ClaimBoosterRequest::Price(const model::Club& club) const
{
    const int64_t points = engine::ToInt64(club.Templates->Constant("friend_booster_price"));
    return {economy::Currency::Friend_point, std::max<int64_t>(points, 0)};
}

void ClaimBoosterRequest::Apply(model::Club& club)
{
    BoosterInstanceId = boosters::AddBooster(club, FRIEND_BOOSTER_ID, BoosterInstanceId);
}

const engine::Table ChooseFriendGiftCommand::kTable =
    model::DescribeChange<ChooseFriendGiftCommand>("chooseFriendGift",
        {
            {"id", &ChooseFriendGiftCommand::Id},
            {"chosen_product", &ChooseFriendGiftCommand::ChosenProduct},
            {"user_product_id", &ChooseFriendGiftCommand::UserProductId},
        });

void ChooseFriendGiftCommand::Apply(model::Club& club)
{
    const auto selection = core::FindById(club.User->PendingFriendGifts, Id);
    if (!selection || std::ranges::count(selection->ProductIds, ChosenProduct) == 0)
        throw engine::Error("the club has no such gift to choose");
    UserProductId = products::AddProduct(club, ChosenProduct, 1, UserProductId)->Id;
    std::erase(club.User->PendingFriendGifts, selection);
}

const engine::Table RerollFriendGiftsRequest::kTable =
    model::DescribeChange<RerollFriendGiftsRequest, economy::Paid>(
        "rerollFriendGifts", {{"id", &RerollFriendGiftsRequest::Id}});

PaymentFailure RerollFriendGiftsRequest::Check(const model::Club& club) const
{
    return InvalidUnless(static_cast<bool>(core::FindById(club.User->PendingFriendGifts, Id)));
}

economy::Price RerollFriendGiftsRequest::Price(const model::Club& club) const
{
    return economy::GetBuyOption(club, BUY_OPTION);
}

void RerollFriendGiftsRequest::Apply(model::Club& club)
{
    const auto selection = core::FindById(club.User->PendingFriendGifts, Id);
    selection->ProductIds = RollFriendGifts(club, selection->Level);
}

const engine::Table CollectFriendGiftsCommand::kTable =
    model::DescribeChange<CollectFriendGiftsCommand>("collectFriendGifts",
        {
            {"product_ids", &CollectFriendGiftsCommand::ProductIds},
            {"user_product_ids", &CollectFriendGiftsCommand::UserProductIds},
        });

bool CollectFriendGiftsCommand::IsPossible(const model::Club& club) const
{
    if (ProductIds.size() != UserProductIds.size() || !AreDistinct(UserProductIds))
        return false;
    for (size_t i = 0; i < ProductIds.size(); ++i) {
        if (!products::MayAddProduct(club, ProductIds[i], 1, UserProductIds[i]))
            return false;
    }
    return true;
}

void CollectFriendGiftsCommand::Apply(model::Club& club)
{
    if (!IsPossible(club))
        throw engine::Error("each gift has an id of its own");
    for (size_t i = 0; i < ProductIds.size(); ++i)
        products::AddProduct(club, ProductIds[i], 1, UserProductIds[i]);
}

}
