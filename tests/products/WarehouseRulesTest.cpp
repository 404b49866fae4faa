/*
 * Checks how products enter and leave a club's warehouse, and how the shop sells them, buys them
 * back and limits them. Each test starts from a new club, changes it directly or through economy
 * commands, and reads balances, counts and limits back from the same club. Refused purchases are
 * replayed from JSON, so that the exact PaymentFailure can be compared.
 */
#include "model/products/WarehouseRules.h"

#include "model/economy/ShopChanges.h"
#include "model/triggers/UnlockRules.h"
#include "support/Clubs.h"

namespace products {
namespace {

using economy::BuyItemCommand;
using economy::Currency;
using economy::PaymentFailure;

constexpr const char* kDrink = "product_drink_bronze"; // A new club has 12.
constexpr const char* kScarf = "product_souvenir_scarf";

// Turns the command into JSON and runs the change registered as "buyItem" on it, so the purchase
// is judged from its serialized fields alone.
PaymentFailure Repeat(model::Club& club, const BuyItemCommand& change)
{
    const engine::JsonDocument entry(engine::ToJson(change));
    return model::FindChange("buyItem")(entry.Root(), club);
}

TEST(Warehouse, UnitsJoinTheirOwnEntryWhateverIdIsSent)
{
    model::Club club = test::NewClub();
    const auto keys = GetProduct(club, "product_booster_key");
    // The id belongs to the entry of another product. The drinks still join their own entry, 12 +
    // 3 = 15, and the keys stay at 5.
    EXPECT_EQ(AddProduct(club, kDrink, 3, keys->Id), GetProduct(club, kDrink));
    EXPECT_EQ(GetProductCount(club, kDrink), 15);
    EXPECT_EQ(keys->Count, 5);
    EXPECT_THROW(AddProduct(club, kScarf, 1, keys->Id), engine::Error);
    EXPECT_THROW(AddProduct(club, "product_forward_gold", 1, test::Footballer(club, 0).Id), engine::Error);
    EXPECT_THROW(AddProduct(club, kDrink, -1), engine::Error);
    EXPECT_EQ(Repeat(club, {.Id = "product_drink_gold"}), PaymentFailure::Invalid)
        << "The server makes up no ids.";
    // Still the opening balance, so the refused purchase took no money.
    EXPECT_EQ(economy::BalanceOf(club, Currency::Default), 1000);
}

TEST(Warehouse, ASpecialProductTakesEffectOnceForEachUnit)
{
    model::Club club = test::NewClub();
    const size_t entries = club.User->Warehouse.size();
    AddProduct(club, "product_money_300", 3);
    // Two units need two ids, and the second is counted up from the first. Only the last six hex
    // digits count: ffffff wraps to 000000 and nothing carries into the digits before them.
    AddProduct(club, "product_star_01", 2, "5a0b00000000000000ffffff");
    // 1000 at the start and 3 x 300 from the money product.
    EXPECT_EQ(economy::BalanceOf(club, Currency::Default), 1900);
    EXPECT_TRUE(core::FindById(club.User->Players, "5a0b00000000000000ffffff"));
    EXPECT_TRUE(core::FindById(club.User->Players, "5a0b00000000000000000000"));
    EXPECT_EQ(club.User->Warehouse.size(), entries);

    const size_t squad = club.User->Players.size();
    // The id after ...fffffe is ...ffffff, which the first star above already has.
    EXPECT_THROW(AddProduct(club, "product_star_01", 2, "5a0b00000000000000fffffe"), engine::Error);
    EXPECT_EQ(club.User->Players.size(), squad)
        << "The second id is in use, so the first gets nobody either.";
}

TEST(Warehouse, RemovalGoesOnInTheNextEntryAndNeverBelowZero)
{
    model::Club club = test::NewClub();
    const auto second = club.User->Warehouse.emplace_back(engine::MakeRef<VOUserProduct>(
        VOUserProduct{.Id = "second", .ProductId = kDrink, .Count = 5, .XpCount = 5}));
    // Both entries together hold 12 + 5 = 17, so 18 is refused. The refusal must leave the counts
    // alone, or the next removal would not end at these numbers.
    EXPECT_THROW(RemoveProduct(club, kDrink, 18), engine::Error);
    // Takes all 12 from the first entry and the other 2 from the second, whose XpCount falls along
    // with its Count.
    RemoveProduct(club, kDrink, 14);
    EXPECT_EQ(GetProduct(club, kDrink)->Count, 0);
    EXPECT_EQ(second->Count, 3);
    EXPECT_EQ(second->XpCount, 3);
}

TEST(Shop, TheBuyLimitGrowsWithTheLevel)
{
    model::Club club = test::NewClub();
    const VOProductTemplate item{.Id = kScarf,
        .ShopInfo = ProductShopInfo{.MinLevel = 3,
            .BuyLimitStart = 2,
            .BuyLimitIncrease = 5,
            .BuyLimitIncreaseAmount = 1,
            .BuyLimitMax = 4}};
    const auto limits = [&] {
        std::vector<int> all;
        for (const int level : {2, 3, 7, 8, 13, 30})
            all.push_back(economy::GetCurrentBuyLimit(club, item, level));
        return all;
    };
    // Below MinLevel 3 the limit is 0. It then starts at 2 and grows by 1 for each 5 full levels:
    // level 7 still has 2, level 8 has 3, level 13 has 4, and level 30 is held at the maximum of
    // 4.
    EXPECT_EQ(limits(), (std::vector{0, 2, 2, 3, 4, 4}));
    UnlockProduct(club, kScarf)->ExtendedBuyCount = 2;
    // Two extensions of 1 each are added after the maximum is applied, so level 30 gets 4 + 2 = 6.
    // Level 2 no longer gets 0 but the starting 2 + 2.
    EXPECT_EQ(limits(), (std::vector{4, 4, 4, 5, 6, 6}));
}

TEST(Shop, ALimitIsExtendedForEverMoreGemsButNeverByNothing)
{
    model::Club club = test::NewClub();
    const economy::ExtendBuyLimitCommand extend{.ProductId = kDrink};
    economy::ChangeBalance(club, Currency::Premium, 15);
    test::ExpectRefused(club, extend);

    const auto drink = engine::MakeRef<VOProductTemplate>(VOProductTemplate{.Id = kDrink,
        .ShopInfo = ProductShopInfo{.BuyLimitStart = 1, .BuyLimitIncreaseAmount = 2, .BuyLimitMax = 1}});
    // The templates are copied and the copy is changed, which leaves the object that the club
    // pointed to as it was.
    const auto templates = engine::MakeRef<model::Templates>(*club.Templates);
    templates->Products = engine::MakeRef<GetProductsResponse>(GetProductsResponse{{drink}});
    club.Templates = templates;
    EXPECT_EQ(test::Make(club, extend).PricePayed.Text, "5");
    EXPECT_EQ(test::Make(club, extend).PricePayed.Text, "15");
    // 1 to start with and two extensions of 2 each. BuyLimitMax is 1 and does not hold extensions
    // back.
    EXPECT_EQ(economy::GetRemainingBuyAmount(club, *drink), 5);
    test::ExpectRefused(club, extend);
}

TEST(Shop, TheServerRefusesWhatTheShopDoesNotSell)
{
    model::Club club = test::NewClub();
    // Brings the balance to 50'000, so that among these cases only the 900 drinks fail for want of
    // money.
    economy::ChangeBalance(club, Currency::Default, 49'000);
    const struct {
        const char* name;
        const char* product;
        int amount;
        PaymentFailure failure;
    } cases[] = {
        {"nothing", kDrink, 0, PaymentFailure::Invalid},
        {"less than nothing", kDrink, -5, PaymentFailure::Invalid},
        {"too dear", kDrink, 900, PaymentFailure::Balance},
        {"unknown", "product_pony", 1, PaymentFailure::Invalid},
        {"a price but no limit", "product_star_01", 1, PaymentFailure::Invalid},
        {"no price", "product_money_5000", 1, PaymentFailure::Invalid},
        {"a look that is owned", "product_shirt_01", 1, PaymentFailure::Invalid},
        {"a look twice", "product_shirt_03", 2, PaymentFailure::Invalid},
        {"a look of a higher level", "product_shirt_08", 1, PaymentFailure::Level},
    };
    // Comparing the whole user as text shows that a refusal changes nothing at all, and that each
    // case starts from the same state.
    const std::string before = engine::ToJson(*club.User);
    for (const auto& c : cases) {
        EXPECT_EQ(Repeat(club, {.Id = c.product, .Amount = c.amount, .UserProductId = "new"}), c.failure)
            << c.name;
        EXPECT_EQ(engine::ToJson(*club.User), before) << c.name;
    }
    test::Make(club, BuyItemCommand{.Id = "product_shirt_03", .UserProductId = "new"});
    // The amount is 1 and the id is new, so what stands in the way is the shirt bought just
    // before.
    test::ExpectRefused(club, BuyItemCommand{.Id = "product_shirt_03", .UserProductId = "newer"});
}

TEST(Shop, SellingPaysAtOnceAndFreesTheLimit)
{
    model::Club club = test::NewClub();
    AddProduct(club, kScarf, 3)->BuyCount = 1;
    // Three scarves are there to sell, but selling has to be unlocked first.
    test::ExpectRefused(club, economy::SellItemCommand{.Id = kScarf});
    triggers::UnlockFeature(club, triggers::UnlockableFeature::SellItems);
    test::Make(club, economy::SellItemCommand{.Id = kScarf, .Amount = 2});
    EXPECT_EQ(economy::BalanceOf(club, Currency::Default), 1300);
    // Two were sold against one bought: the count stops at 0 and does not become -1.
    EXPECT_EQ(GetProduct(club, kScarf)->BuyCount, 0);
    EXPECT_EQ(club.User->Statistics.at("product_souvenir_scarf_sold"), 2);
    // One scarf is left, so 2 is too many.
    for (const int amount : {2, 0, -1})
        test::ExpectRefused(club, economy::SellItemCommand{.Id = kScarf, .Amount = amount});
}

}
}
