#pragma once

#include "model/economy/BalanceRules.h"

#include <string>
#include <vector>

namespace friends {

inline constexpr const char* FRIEND_BOOSTER_ID = "booster_friend";
inline constexpr int kMostFriendSlots = 30;

// Draws three different products for a club of this level to choose from, or as many as there are.
std::vector<std::string> RollFriendGifts(model::Club& club, int level);

// Helps friends, for experience and a friend point each. Only the server knows whether the club may help them
// (server/friends/FriendGifts.cpp).
struct CompleteAllFriendJobsRequestCommand : economy::Paid {
    static constexpr const char* BUY_OPTION = "complete_all_friend_jobs";

    std::vector<core::MongoId> InviteIds;

    economy::PaymentFailure Check(const model::Club& club) const;
    economy::Price Price(const model::Club& club) const;
    void Apply(model::Club& club);
    static const engine::Table kTable;
};

struct ExtendMaxFriendSlotsCommand : economy::Paid {
    static constexpr const char* BUY_OPTION = "extend_max_friends";

    economy::PaymentFailure Check(const model::Club& club) const;
    economy::Price Price(const model::Club& club) const;
    void Apply(model::Club& club);
    static const engine::Table kTable;
};

// Buys the friend pack with friend points.
struct ClaimBoosterRequest : economy::Paid {
    core::MongoId BoosterInstanceId;

    economy::PaymentFailure Check(const model::Club& club) const;
    economy::Price Price(const model::Club& club) const;
    void Apply(model::Club& club);
    static const engine::Table kTable;
};

// Takes one product of a pending selection, which is then gone.
struct ChooseFriendGiftCommand {
    core::MongoId Id; // of the selection
    std::string ChosenProduct;
    core::MongoId UserProductId;

    void Apply(model::Club& club);
    static const engine::Table kTable;
};

struct RerollFriendGiftsRequest : economy::Paid {
    static constexpr const char* BUY_OPTION = "reroll_friend_gifts";

    core::MongoId Id; // of the selection

    economy::PaymentFailure Check(const model::Club& club) const;
    economy::Price Price(const model::Club& club) const;
    void Apply(model::Club& club);
    static const engine::Table kTable;
};

// Puts gifts that friends have sent into the warehouse. Only the server knows whether they were sent.
struct CollectFriendGiftsCommand {
    std::vector<std::string> ProductIds;
    std::vector<core::MongoId> UserProductIds; // One for each product.

    bool IsPossible(const model::Club& club) const;
    void Apply(model::Club& club);
    static const engine::Table kTable;
};

}
