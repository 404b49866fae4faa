#include "model/Change.h"
#include "model/app/StatisticRules.h"
#include "model/products/CraftingChanges.h"
#include "model/products/WarehouseRules.h"
#include "net/Changes.h"
#include "support/Game.h"

#include <gtest/gtest.h>

namespace products {
namespace {

using economy::Currency;

TEST(Parts, MissingOnesHaveAPriceOnlyWhereTheDataGivesOne)
{
    const std::string tenParts =
        R"("convertible_info": {"result": "whole", "required_amount": 10, "result_amount": 1})";
    const auto inShop = [&](int price, const char* currency) {
        return tenParts + R"(, "shop_info": {"price": {"type": "Balance", "price": )" + std::to_string(price)
            + R"(, "currency": ")" + currency + R"("}})";
    };
    const std::string dust = R"(, "crafting_info": {"required_dust": 5, "dust_gain": 1})";
    const struct {
        std::string blocks;
        int held;
        int64_t dust, gems; // 0: not offered.
    } cases[] = {
        {inShop(1000, "Default") + dust, 4, 30, 6},
        {inShop(25, "Premium"), 4, 0, 30},
        {inShop(249, "Default") + dust, 9, 5, 0},
        {tenParts + dust, 4, 30, 0},
        {inShop(1000, "Default") + dust, 10, 0, 0},
        {R"("convertible_info": {"result": "whole", "required_amount": 0, "result_amount": 1})" + dust, 4, 0,
            0},
        {R"("convertible_info": {"result": "gone", "required_amount": 9, "result_amount": 1})" + dust, 4, 0,
            0},
    };
    for (const auto& c : cases) {
        SCOPED_TRACE(c.blocks);
        model::Club club;
        club.User = engine::MakeRef<app::GetUserResponse>();
        club.Templates = engine::MakeRef<model::Templates>(engine::FromJson<model::Templates>(
            R"({"util.getGameConstantsTable": {"complete_product_premium_factor": 2.7},
                "products.getProducts": {"templates": [{"_id": "whole"}, {"_id": "part", )"
            + c.blocks + "}]}}"));
        AddProduct(club, "part", c.held);
        for (const auto& [means, amount] : {std::pair(PayWith::Dust, c.dust), {PayWith::Premium, c.gems}}) {
            const std::optional<economy::VOPrice> price = CalcPrice(club, ProductOf(club, "part"), means);
            EXPECT_EQ(price.has_value(), amount > 0);
            EXPECT_EQ(price.value_or(economy::VOPrice()).Amount, amount);
        }
    }
}

TEST(Parts, BecomeFootballersOrDustOnBothSides)
{
    constexpr const char* kPart = "product_star_part_01";
    test::LocalGame game;
    game.Arrange([](model::Club& club) { AddProduct(club, kPart, 39, "00000000000000000000aaaa"); });
    const auto changes = game.Get<net::IChanges>();
    const model::Club& club = game.Club();
    const size_t squad = club.User->Players.size();

    const std::string before = engine::ToJson(club.User);
    for (const int wrong : {0, -1, 4, 1 << 30})
        EXPECT_THROW(
            changes->Make(ConvertProductCommand{.ProductId = kPart, .Factor = wrong}), engine::Error);
    for (const int wrong : {0, -1, 40})
        EXPECT_THROW(changes->Make(MillCraftableCommand{.ProductId = kPart, .Amount = wrong}), engine::Error);
    EXPECT_THROW(changes->Make(MillCraftableCommand{.ProductId = "product_booster_key"}), engine::Error);
    EXPECT_THROW(changes->Make(CompleteConvertibleRequest{.ProductId = kPart}), engine::Error);
    EXPECT_EQ(engine::ToJson(club.User), before);

    changes->Make(ConvertProductCommand{.ProductId = kPart, .Factor = 2});
    EXPECT_EQ(club.User->Players.size(), squad + 2);
    changes->Make(MillCraftableCommand{.ProductId = kPart, .Amount = 9});
    changes->Make(RemoveProductsCommand{.ProductId = kPart, .Amount = 1});
    EXPECT_EQ(economy::BalanceOf(club, Currency::Dust), 45);
    const auto completed = changes->Make(CompleteConvertibleRequest{.ProductId = kPart});
    EXPECT_EQ(economy::BalanceOf(club, Currency::Dust), 15);
    EXPECT_EQ(GetProductCount(club, kPart), 0);
    EXPECT_EQ(club.User->Players.back()->Id, completed.ResultUserProductId);
    EXPECT_EQ(app::GetStatValue(club, "product_star_01_converted"), 2);
    game.ExpectSameOnServer();
}

}
}
