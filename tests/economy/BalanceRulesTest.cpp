/*
 * Tests the rules of money: how a balance changes, why a price cannot be paid, how it is paid,
 * what the bank gives, and which grants need a development run. Most tests start from ClubWith,
 * which sets exactly the coins and gems given. Prices are read from JSON where their form matters,
 * so the reading is tested along the way.
 */
#include "model/economy/BalanceRules.h"

#include "model/economy/DeveloperGrants.h"
#include "model/economy/ExchangeChanges.h"
#include "model/triggers/UnlockRules.h"
#include "support/Clubs.h"

namespace economy {
namespace {

using enum Currency;

model::Club ClubWith(int64_t coins, int64_t gems)
{
    model::Club club = test::NewClub();
    // Replaces all amounts, so a currency not named here counts as zero.
    club.User->Balance.Amounts = {{Default, coins}, {Premium, gems}};
    return club;
}

Price Read(const std::string& json) { return engine::FromJson<Price>(json); }

// The two texts differ in upper and lower case on purpose: both spellings have to be read.
const std::string kCoins = R"({"type":"Balance","price":100,"currency":"Default"})";
const std::string kGems = R"({"type":"balance","price":5,"currency":"premium"})";

TEST(Balance, NeitherWrapsNorFallsBelowZero)
{
    model::Club club = ClubWith(10, Balance::kMost - 1);
    ChangeBalance(club, Default, -11);
    // Adding this to a balance just below the limit would overflow, so the sum has to be limited
    // before it is formed.
    ChangeBalance(club, Premium, std::numeric_limits<int64_t>::max());
    ChangeBalance(club, Friend_point, 1000);
    EXPECT_EQ(BalanceOf(club, Default), 0);
    EXPECT_EQ(BalanceOf(club, Premium), Balance::kMost);
    // This currency has a much lower limit of its own, 30.
    EXPECT_EQ(BalanceOf(club, Friend_point), 30);
    EXPECT_EQ(BalanceOf(club, Dust), 0);
    EXPECT_EQ(engine::FromJson<Balance>(engine::ToJson(club.User->Balance)), club.User->Balance);
}

TEST(Balance, AnUnknownCurrencyOfTheRecordIsSkipped)
{
    const auto balance =
        engine::FromJson<Balance>(R"({"balance_default":7,"balance_pearls":99,"Premium":-3})");
    // Names are accepted with and without the prefix, and a negative amount becomes zero.
    EXPECT_EQ(balance, (Balance{{{Default, 7}, {Premium, 0}}}));
}

TEST(Price, SaysWhyItCannotBePaid)
{
    // Each row gives a price, the coins and gems of the club, the expected reason and how often
    // the price could be paid. Two rows multiply to 2^32 and 2^64, which would wrap to zero and
    // make the price free. Two parts of 5 gems need 10, though 5 would pay for either alone. With
    // 900 coins and 14 gems the coins allow 9 purchases, but the gems only 2.
    const struct {
        const char* name;
        Price price;
        int64_t coins, gems;
        PaymentFailure failure;
        int most;
    } cases[] = {
        {"exactly enough", Price(Premium, 30).Times(2), 0, 60, PaymentFailure::None, 1},
        {"one too few", Price(Premium, 30).Times(2), 0, 59, PaymentFailure::BalancePremium, 0},
        {"free", {Default, 0}, 0, 0, PaymentFailure::None, 2147483647},
        {"the level comes first", {Default, 7, 2}, 0, 0, PaymentFailure::Level, 0},
        {"the first part decides", Read("[" + kCoins + "," + kGems + "]"), 50, 0, PaymentFailure::Balance, 0},
        {"parts of one currency add up", Read("[" + kGems + "," + kGems + "]"), 0, 5,
            PaymentFailure::BalancePremium, 0},
        {"the scarcest part limits", Read("[" + kCoins + "," + kGems + "]"), 900, 14, PaymentFailure::None,
            2},
        {"beyond 32 bits", Price(Default, 65536).Times(65536), 5, 0, PaymentFailure::Balance, 0},
        {"beyond 64 bits", Price(Default, 1LL << 32).Times(1LL << 32), 5, 0, PaymentFailure::Balance, 0},
        {"a negative amount", Price(Default, 5).Times(-1), 5, 0, PaymentFailure::Invalid, 0},
        {"in products", Read(R"({"type":2,"product_id":"x","amount":3})"), 5, 5, PaymentFailure::Invalid, 0},
    };
    for (const auto& c : cases) {
        const model::Club club = ClubWith(c.coins, c.gems);
        EXPECT_EQ(CheckPrice(club, c.price), c.failure) << c.name;
        EXPECT_EQ(GetMaxPossibleBuyAmount(club, c.price), c.most) << c.name;
    }
    EXPECT_EQ(CheckPrice(ClubWith(0, 0), Read("null")), PaymentFailure::NoPriceSelected);
}

TEST(Price, IsPaidPartByPartAndSurvivesTheCache)
{
    model::Club club = ClubWith(1000, 20);
    const Price both = Read(R"({"type":"Composite","min_level":1,"prices":[)" + kCoins + "," + kGems + "]}");
    // Takes 300 coins and 15 gems, which leaves 700 and 5. The next payment leaves 600 coins.
    EXPECT_EQ(Pay(club, both.Times(3)).Text, "[300,15]");
    EXPECT_EQ(Pay(club, Read(kCoins)).Text, "100");
    // The coins would do, but 10 gems are needed and 5 are left. The balance below shows that the
    // coins were not taken either.
    EXPECT_THROW(Pay(club, both.Times(2)), engine::Error);
    EXPECT_EQ(club.User->Balance, (Balance{{{Default, 600}, {Premium, 5}}}));
    EXPECT_EQ(Read(engine::ToJson(both)), both);
    // Neither an unknown type nor a missing one is read as some default price.
    EXPECT_THROW(Read(R"({"type":5})"), engine::JsonError);
    EXPECT_THROW(Read(R"({"price":5})"), engine::JsonError);
}

TEST(Bank, OnceOpenItCreditsWholeUnitsAndGivesNothingForNothing)
{
    model::Club club = ClubWith(0, 8);
    test::ExpectRefused(club, ExchangeDiamondsRequest{.DiamondAmount = 1});
    test::ExpectRefused(club, ExchangeBoosterPointsRequest{.DiamondAmount = 1});
    triggers::UnlockFeature(club, triggers::UnlockableFeature::Bank);
    // At 2.5 points a gem this makes 7.5, and only the 7 whole points are credited. The next
    // exchange brings 1000 coins a gem.
    test::Make(club, ExchangeBoosterPointsRequest{.DiamondAmount = 3});
    test::Make(club, ExchangeDiamondsRequest{.DiamondAmount = 5});
    EXPECT_EQ(club.User->Balance, (Balance{{{Default, 5000}, {Premium, 0}, {Booster_point, 7}}}));
    // All 8 gems are spent by now, so even a single one is too many. Zero and negative amounts are
    // refused in any case.
    for (const int amount : {1, 0, -4})
        test::ExpectRefused(club, ExchangeDiamondsRequest{.DiamondAmount = amount});
}

TEST(DeveloperGrants, WorkOnlyInDevelopmentRuns)
{
    model::Club club = ClubWith(0, 0);
    test::ExpectRefused(club, GrantFreePremiumCommand{100});
    test::ExpectRefused(club, GrantFreeXpCommand{100});
    // The same command is refused before this and accepted after it, so the flag of the club alone
    // decides.
    club.IsDevelopment = true;
    test::Make(club, GrantFreePremiumCommand{100});
    EXPECT_EQ(BalanceOf(club, Premium), 100);
    EXPECT_TRUE(model::FindChange("grantPremium"));
}

}
}
