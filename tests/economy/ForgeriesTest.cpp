#include "model/economy/OfferChanges.h"
#include "model/economy/PaymentChanges.h"
#include "model/products/WarehouseRules.h"
#include "model/triggers/UnlockRules.h"
#include "net/BatchManager.h"
#include "support/Clubs.h"
#include "support/Game.h"

#include <fmt/format.h>

namespace economy {
namespace {

// Gives the club something to buy, sell, make and fetch, so that a forgery fails for its fields alone.
void Furnish(model::Club& club)
{
    triggers::UnlockFeature(club, triggers::UnlockableFeature::Bank);
    triggers::UnlockFeature(club, triggers::UnlockableFeature::SellItems);
    ChangeBalance(club, Currency::Default, 9000);
    ChangeBalance(club, Currency::Dust, 1000);
    products::AddProduct(club, "product_souvenir_cup", 2, "cups");
    products::AddProduct(club, "product_star_part_01", 10, "whole");
    products::AddProduct(club, "product_star_part_02", 4, "some");
    AddSpecialOffer(club, "offer_care");
    club.User->PendingPayments.push_back(engine::FromJson<engine::Ref<VOUserPayment>>(R"({"_id": "cheque",
        "amount": 10, "granted_rewards": [{"type": "AddProductAction", "product_id": "product_drink_gold",
        "amount": 1}]})"));
}

std::string Entry(const char* name, const std::string& fields)
{
    return fmt::format(R"({{"command_name": "{}", {}}})", name, fields);
}

TEST(Forgeries, LeaveTheClubOnTheServerAsItWas)
{
    const struct {
        const char *name, *fields;
    } cases[] = {
        {"exchangeDiamonds", R"("diamond_amount": -5)"},
        {"exchangeDiamonds", R"("diamond_amount": 11, "price_payed": 1)"},
        {"exchangeBoosterPoints", R"("diamond_amount": 2147483647)"},
        {"exchangeBoosterPoints", R"("diamond_amount": [1])"},
        {"buyItem", R"("id": "product_drink_bronze", "amount": -2147483648)"},
        {"buyItem", R"("id": "product_drink_bronze", "amount": 71582789)"}, // In 32 bits this costs 44.
        {"buyItem", R"("id": "product_drink_bronze", "shop_type": "Reward")"},
        {"buyItem", R"("id": "product_drink_gold")"},
        {"buyItem", R"("id": "product_drink_gold", "user_product_id": "whole")"},
        {"buyItem", R"("id": "product_souvenir_cup")"},
        {"buyItem", R"("id": "product_star_part_02")"},
        {"buyItem", R"("id": null)"},
        {"sellItem", R"("id": "product_souvenir_cup", "amount": 3)"},
        {"sellItem", R"("id": "product_souvenir_cup", "amount": -1)"},
        {"sellItem", R"("id": "product_souvenir_cup", "shop_type": "Reward")"},
        {"sellItem", R"("id": "product_souvenir_boots", "user_product_id": "cups")"},
        {"sellItem", R"("id": "product_shirt_01")"},
        {"sellItem", R"("id": "product_money_5000")"},
        {"extendBuyLimit", R"("product_id": "product_shirt_01")"},
        {"convertProduct",
            R"("product_id": "product_star_part_01", "factor": 429496730, "result_user_product_id": "a")"},
        {"convertProduct",
            R"("product_id": "product_star_part_01", "factor": 1, "result_user_product_id": "cups")"},
        {"completeParts", R"("product_id": "product_star_part_02")"},
        {"completeParts", R"("product_id": "product_star_part_03", "result_user_product_id": "a")"},
        {"millCraftable", R"("product_id": "product_star_part_02", "amount": -9)"},
        {"removeProductsFromWarehouse", R"("product_id": "product_drink_bronze", "amount": -9)"},
        {"buySpecialOffer", R"("id": "offer_points")"},
        {"buySpecialOffer", R"("id": "offer_care", "action_params": [{"user_product_id": "a"}])"},
        {"buySpecialOffer",
            R"("id": "offer_care", "action_params": [{"user_product_id": "a"}, {"user_product_id": "a"}])"},
        {"markOffersAsSeen", R"("offers": [{"_id": "offer_care", "offer_expiration_time": 4000000000}])"},
        {"specialOfferExpired", R"("offers": ["offer_points", null])"},
        {"paymentPackageExpired", R"("package_id": "sponsor_large")"},
        {"fetchPayedPremium", R"("payment_id": "mine", "amount": 500)"},
        {"fetchPayedPremium", R"("payment_id": "cheque", "action_params": [{"user_product_id": "cups"}])"},
        {"levelUp", R"("level": 60, "client_xp": 100000)"},
        {"grantDefault", R"("amount": 5)"},
        {"grantPremium", R"("amount": 5)"},
        {"grantBooster", R"("amount": 5)"},
        {"grantXp", R"("amount": 5)"},
        {"unlockProduct",
            R"("product_id": "product_shirt_08", "user_product_id": "a", "price": {"price": 0})"},
        {"executeAction", R"("action": {"type": "GrantBalanceAction", "amount": 5})"},
    };
    test::LocalGame game;
    game.Arrange(Furnish);
    size_t answered = 0;
    const auto count = [&](auto&) { ++answered; };
    for (const auto& c : cases) {
        EXPECT_TRUE(model::FindChange(c.name)) << c.name;
        game.Get<net::IBatchManager>()->LazyBatch().AddBatchAction(
            {engine::FromJson<net::TransferData>(Entry(c.name, c.fields)), count, count});
    }
    game.ExpectSameOnServer();
    EXPECT_EQ(answered, std::size(cases));
}

TEST(Forgeries, WhatTheServerCanComputeItDoesNotBelieve)
{
    const struct {
        const char *name, *fields, *lies;
    } cases[] = {
        {"exchangeDiamonds", R"("diamond_amount": 2)", R"("price_payed": -2)"},
        {"buyItem", R"("id": "product_drink_bronze", "amount": 2)",
            R"("price_payed": 0, "user_product_id": "whole")"},
        {"sellItem", R"("id": "product_souvenir_cup")", R"("user_product_id": "some")"},
        {"buySpecialOffer",
            R"("id": "offer_care", "action_params": [{"user_product_id": "a"}, {"user_product_id": "b"}])",
            R"("price_payed": 0)"},
        {"fetchPayedPremium", R"("payment_id": "cheque", "action_params": [{"user_product_id": "a"}])",
            R"("amount": 500)"},
        {"levelUp", R"("action_params": [])", R"("level": 60, "client_xp": 100000)"},
    };
    model::Club before = test::NewClub();
    Furnish(before);
    before.User->CurrentXp = 50;
    const auto after = [&](const std::string& text) {
        model::Club club = before;
        club.User = engine::DeepClone(before.User);
        const engine::JsonDocument entry(text);
        model::FindChange(std::string(entry.Root()["command_name"].AsText()))(entry.Root(), club);
        return engine::ToJson(*club.User);
    };
    for (const auto& c : cases) {
        const std::string honest = after(Entry(c.name, c.fields));
        EXPECT_NE(honest, engine::ToJson(*before.User)) << c.name;
        EXPECT_EQ(after(Entry(c.name, fmt::format("{}, {}", c.fields, c.lies))), honest) << c.name;
    }
}

}
}
